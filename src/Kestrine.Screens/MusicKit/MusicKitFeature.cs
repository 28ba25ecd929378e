using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.MusicKit;
using static Kestrine.Game.Events.MusicKitStatusType;

[assembly: Feature<MusicKitFeature>]

namespace Kestrine.Screens.MusicKit;

/// <summary>Links the player's music service, and keeps a playlist there with the songs that they like in the game.</summary>
public sealed class MusicKitFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.BindSignal<MusicKitStatusChangedEvent>();
        container.BindSignal<MusicKitLikedSongsStatusChangedEvent>();
        container.BindCommand<Signal<GetMusicKitDeveloperTokenEvent>, GetMusicKitDeveloperToken_Command, GetMusicKitDeveloperTokenEvent>();
        container.Bind<MusicKitLog>();
        container.Bind<MusicKitNativeInterface>();
        container.Bind<MusicKitStatus>();
        container.Bind<MusicKitDeveloperTokenProvider>();
        container.Bind<IMusicKitAPI>().From<MusicKitAPI>();
        container.Bind<MusicKitController>();
        container.BindCollection<IActionRunner>().From<ShowAppleMusicUpsellActionRunner>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<AppleMusicSyncDialog>(templates.AppleMusicSyncDialog);
        screens.AddDialog<AppleMusicInfoPopup>(templates.AppleMusicInfoPopup, ScreenPersistenceType.NeverPersist);
    }
}

/// <summary>Opens the dialog, and doesn't wait until it has closed.</summary>
sealed class ShowAppleMusicUpsellActionRunner(ScreenManager screenManager) : BaseActionRunner<ShowAppleMusicUpsellAction>
{
    protected override IEnumerator RunAction(ShowAppleMusicUpsellAction action, ActionRequest request)
    {
        AppleMusicSyncDialog? dialog = null;
        yield return screenManager.GetScreen<AppleMusicSyncDialog>(loaded => dialog = loaded);
        // The player may have opened it already.
        if (!dialog || !dialog.CanEnter()) yield break;
        dialog.SetupForEntry(AppleMusicSyncDialog.EntryLocationType.Upsell);
        dialog.Enter();
    }
}

sealed class RequireAppleMusicFeatureActiveHandle(MusicKitStatus status) : PredicateHandle<RequireAppleMusicFeatureActive>
{
    protected override bool IsMet(RequireAppleMusicFeatureActive item) => status.IsMusicKitFeatureEnabled();
}

/// <summary>
/// Checks whether to suggest linking the music service. Players who have linked it, or received the reward for it, aren't asked again.
/// </summary>
sealed class RequireAppleMusicShouldUpsellHandle(MusicKitStatus status, UserMusicKit userMusicKit)
    : PredicateHandle<RequireAppleMusicShouldUpsell>
{
    protected override bool IsMet(RequireAppleMusicShouldUpsell item) =>
        status.Status is DisabledDueToMusicLibraryDenied or MusicLibraryPermissionNotDetermined or DisabledDueToErrorRequestingCapabilities
            or EligibleForAppleMusic or FullyEnabled
        && !userMusicKit.HasReceivedSyncReward && !userMusicKit.HasSetAppleMusicPlaylist;
}
