namespace Kestrine.Screens.Menu;

/// <summary>A button that opens a tab of the menu, and can close the dialog that it is in.</summary>
public class MainMenuNavButton : Component
{
    /// <summary>Null outside of the menus.</summary>
    [Inject(Optional = true)] readonly MainMenuController? mainMenuController = null;

    [Authored] UIButton button = null!;
    [Authored] MainMenuModel.Tab location = MainMenuModel.Tab.None;
    [Authored] bool findAndCloseDialog = false;

    [Inject]
    void Listen() => button.AddListener(() =>
    {
        GoToLocation(location);
        if (findAndCloseDialog && Object.GetComponentInParents<UIDialog>(inclusive: true) is { } dialog) dialog.TryClose();
    });

    public virtual void GoToLocation(MainMenuModel.Tab tab) => mainMenuController?.Open(tab);
}
