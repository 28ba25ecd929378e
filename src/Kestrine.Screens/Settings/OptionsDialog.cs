using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Screens.Calibration;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Menu;
using Kestrine.Screens.MusicKit;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Settings;

/// <summary>Has buttons for the settings, the calibration and help. It stays open behind their dialogs.</summary>
public sealed class OptionsDialog : UIDialog
{
    [Inject] readonly HomePopups homePopups = null!;
    [Inject] readonly PlayerSupport playerSupport = null!;
    [Inject] readonly Signal<PlayerSupportMessageUpdateEvent> playerSupportMessageUpdate = null!;
    [Inject] readonly MusicKitStatus musicKitStatus = null!;

    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton calibrateButton = null!;
    [Authored] UIButton settingsButton = null!;
    [Authored] UIButton supportButton = null!;
    [Authored] HYIDButton? hyidButton = null;

    protected override void OnStarted()
    {
        AddExits(closeButtons);
        calibrateButton.AddListener(screenManager!.RequestDialog<ManualCalibrationNumericScreen>);
        settingsButton.AddListener(screenManager.RequestDialog<SettingsDialog>);
        supportButton.AddListener(screenManager.RequestDialog<SupportDialog>);
        playerSupportMessageUpdate.Add(_ => RefreshBadge(), this);
        RefreshBadge();
    }

    void RefreshBadge() => supportButton.EnableAlertRooster(playerSupport.GetSubMenuCount() > 0, playerSupport.GetSubMenuCount());

    protected override IEnumerator TransitionIn()
    {
        eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.UIOverlaySettingsAppear));
        if (hyidButton) hyidButton.UpdateState();
        musicKitStatus.MarkLikedSongsSeen();
        return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.UIOverlaySettingsDisappear));
        yield return base.TransitionOut();
        homePopups.TeachNext();
    }
}
