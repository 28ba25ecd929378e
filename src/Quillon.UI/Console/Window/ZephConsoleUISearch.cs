namespace Quillon.UI.Console.Window;

/// <summary>There while the menu for it is open. It looks for what was written once that is finished.</summary>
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
        // Whoever opens it wants to write.
        if (opens) searchInputField.Focus();
    }
}
