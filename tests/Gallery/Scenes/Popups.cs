using Kestrine.Screens.Popups;

namespace Gallery.Scenes;

/// <summary>A popup with buttons, over the menus' colours.</summary>
public sealed class Popups : GalleryScene
{
    public override float Duration => 1;

    public override void Build()
    {
        var context = GameInterface.Start();
        var popup = context.Add("screens/popup_screen").Get<PopupScreen>()!;
        popup.Object.Active = false;
        popup.Initialise();
        popup.Initialise(new ShowPopupWithButtonsEvent
        {
            TitleLoc = TamberLang.GetTranslator("quit-screen-title"),
            DescriptionLoc = TamberLang.GetTranslator("quit-screen-description"),
            ButtonALoc = TamberLang.GetTranslator("quit-screen-ok"),
            ButtonBLoc = TamberLang.GetTranslator("quit-screen-cancel"),
        });
        popup.Enter();
    }
}
