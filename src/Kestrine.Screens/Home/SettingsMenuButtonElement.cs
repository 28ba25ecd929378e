using Kestrine.Screens.Settings;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Home;

/// <summary>Leads to the settings and to help, and says when help has answered.</summary>
public sealed class SettingsMenuButtonElement : UIElement
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly PlayerSupport playerSupport = null!;

    [Authored] UIButton button = null!;

    [Inject]
    void PostInjectInitialize(Signal<PlayerSupportMessageUpdateEvent> playerSupportMessageUpdate)
    {
        button.AddListener(OnClicked);
        playerSupportMessageUpdate.Add(_ => Refresh(), this);
        Refresh();
    }

    void OnClicked()
    {
        screenManager.RequestDialog<OptionsDialog>();
        playerSupport.SetMainMenuSeen();
    }

    void Refresh() => button.EnableAlertRooster(playerSupport.GetMainMenuCount() > 0, playerSupport.GetMainMenuCount());
}
