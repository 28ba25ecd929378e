using Kestrine.Game.Start;
using Kestrine.Rules.Execution;
using Kestrine.Screens.MusicKit;
using Kestrine.Screens.Settings;
using Kestrine.Tests;
using Kestrine.Workshop.MusicKit;
using Quillon.Hosting.Objects;

namespace Gallery.Scenes;

/// <summary>The player's own music service: an invitation, what stands in the way, a bar, and a heart that turns mint.</summary>
public class MusicService : Home
{
    protected MusicKitDouble phone = null!;
    protected DiContainer session = null!;

    public override float Duration => 12;

    protected override void Prepare(DiContainer session)
    {
        this.session = session;
        phone = new(0);
        var controller = session.Resolve<MusicKitController>()!;
        ReflectionHelper.SetField(controller, "musicKitApi", new MockMusicKitAPI(session.Resolve<IMorvicTime>()!));
        Config.GameConfig.Config.MusicKitEnabled = [new()];
    }

    protected void Open() => session.Resolve<ScreenManager>()!.RequestDialog<AppleMusicSyncDialog>(
        static dialog => dialog.SetupForEntry(AppleMusicSyncDialog.EntryLocationType.Wishlist));

    protected static void Press(string name)
    {
        foreach (var button in SceneObject.FindAll<UIButton>())
            if (button.Object.Name == name && button.Object.ActiveInHierarchy) button.OnTapped();
    }

    void Become(MusicKitNativeInterface.SKCloudServiceAuthorizationStatus authorization)
    {
        phone.Authorization = authorization;
        session.Resolve<MusicKitStatus>()!.RefreshStatus(null);
    }

    public override void Build()
    {
        base.Build();
        Become(MusicKitNativeInterface.SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusDenied);
        At(0.1f, Open);
        At(1.6f, static () => Press("Close"));
        At(2, () => Become(MusicKitNativeInterface.SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusAuthorized));
        At(2.5f, Open);
        At(4, static () => Press("Link"));
    }
}
