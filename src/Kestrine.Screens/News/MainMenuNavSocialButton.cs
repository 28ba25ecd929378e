using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>A button that opens a page of the social tab.</summary>
public sealed class MainMenuNavSocialButton : MainMenuNavButton
{
    [Inject(Optional = true)] readonly SocialScreenController? socialScreenController = null;

    /// <summary>The page to open. None for the one that was open last.</summary>
    [Authored] SocialScreen.TabState SocialTab = SocialScreen.TabState.None;

    public override void GoToLocation(MainMenuModel.Tab tab)
    {
        if (SocialTab == SocialScreen.TabState.None) base.GoToLocation(MainMenuModel.Tab.Social);
        else socialScreenController?.Open(SocialTab);
    }
}
