namespace Quillon.UI.Console.Window;

/// <summary>The search field, shown while the search menu is open. It searches when the text input ends.</summary>
public sealed class ZephConsoleUISearch : Component
{
    [Authored] InputField searchInputField = null!;

    public event Action<string>? SearchChanged;

    protected override void OnCreated() => searchInputField.Ended += term => SearchChanged?.Invoke(term);

    public void SetState(ZephConsoleState state)
    {
        searchInputField.Text = state.SearchTerm;
        var opens = state.CurrentConsoleMenu == ConsoleMenu.Search && !Object.Active;
        Object.Active = state.CurrentConsoleMenu == ConsoleMenu.Search;
        // The field gets the focus, so that the user can type at once.
        if (opens) searchInputField.Focus();
    }
}
