namespace Kestrine.Screens.Menu;

/// <summary>Leads to a tab of the menu, out of the dialog that it may be in.</summary>
public class MainMenuNavButton : Component
{
    /// <summary>Only the menus have one.</summary>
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
