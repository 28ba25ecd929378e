using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>Leads to one page of the tab of what goes on around the player.</summary>
public sealed class MainMenuNavSocialButton : MainMenuNavButton
{
    [Inject(Optional = true)] readonly SocialScreenController? socialScreenController = null;

    /// <summary>Without one, the page that was open last.</summary>
    [Authored] SocialScreen.TabState SocialTab = SocialScreen.TabState.None;

    public override void GoToLocation(MainMenuModel.Tab tab)
    {
        if (SocialTab == SocialScreen.TabState.None) base.GoToLocation(MainMenuModel.Tab.Social);
        else socialScreenController?.Open(SocialTab);
    }
}
