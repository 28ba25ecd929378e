using Kestrine.Rules.Execution;
using Kestrine.Screens.Collection;
using Kestrine.Screens.MusicKit;
using Kestrine.Screens.Settings;
using Kestrine.Tests;
using Kestrine.Workshop.MusicKit;

namespace Gallery.Scenes;

/// <summary>
/// The dialog that connects the player's own music service: first a reason why it can't be used, then an invitation, a progress bar, and a
/// heart that turns mint.
/// </summary>
public class MusicService : Collection
{
    protected MusicKitDouble? phone;

    public override float Duration => 12;

    protected override (float Time, Action Do)[] Steps =>
    [
        (0.1f, () => Become(MusicKitNativeInterface.SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusDenied)),
        (0.4f, OpenDialog),
        (1.6f, () => Tap("Close")),
        (2, () => Become(MusicKitNativeInterface.SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusAuthorized)),
        (2.5f, OpenDialog),
        (4, () => Tap("Link")),
    ];

    protected DiContainer Session => SessionContext.Current!.Container;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        phone = new(0);
        ReflectionHelper.SetField(
            session.Resolve<MusicKitController>()!, "musicKitApi", new MockMusicKitAPI(session.Resolve<IMorvicTime>()!));
        Config.GameConfig.Config.MusicKitEnabled = [new()];
    }

    public override void Clean()
    {
        phone?.Dispose();
        base.Clean();
    }

    void OpenDialog() => Menus.Resolve<ScreenManager>()!.RequestDialog<AppleMusicSyncDialog>(
        static dialog => dialog.SetupForEntry(AppleMusicSyncDialog.EntryLocationType.Wishlist));

    protected void Become(MusicKitNativeInterface.SKCloudServiceAuthorizationStatus authorization)
    {
        var status = Session.Resolve<MusicKitStatus>()!;
        // The simulated phone answers on another thread.
        Await(() => !status.RefreshingStatus);
        phone!.Authorization = authorization;
        status.RefreshStatus(null);
        Await(() => !status.RefreshingStatus);
    }
}

/// <summary>
/// The buttons that lead to the music service, in the wishlist and in the options. Some songs aren't in the service's playlist yet.
/// </summary>
public sealed class MusicServiceWays : MusicService
{
    public override float Duration => 4;

    protected override (float Time, Action Do)[] Steps =>
    [
        (0.1f, () =>
        {
            phone!.Capabilities = MusicKitNativeInterface.SKCloudServiceCapability.SKCloudServiceCapabilityAddToCloudMusicLibrary;
            Become(MusicKitNativeInterface.SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusAuthorized);
        }),
        (0.5f, () => Session.Resolve<MusicKitStatus>()!.SetLikedSongs(unseen: true, unsynced: true)),
        (1, Open),
        (1.8f, () => Find<WishlistProgressElement>().Get<UIButton>()!.OnTapped()),
        (2.6f, () => FindAll<UIDialog>().First(static dialog => dialog.CanClose()).TryClose()),
        (3.1f, () => Menus.Resolve<ScreenManager>()!.RequestDialog<OptionsDialog>()),
    ];
}
