using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The first start: the company's logo, the title, the privacy notice, and the way to the songs.</summary>
public sealed class Opening : GalleryScene
{
    public override float Duration => 9;

    public override void Build()
    {
        new VantorPlayerPrefsStorage().DeleteKey("privacyNoticeAccepted");
        GameStart.Open();
    }

    public override void Update(float time)
    {
        if (time < 5) return;
        var notice = AppContext.Instance.Container.Resolve<GameCanvas>()!.Screens.OfType<GDPRPrivacyScreen>().FirstOrDefault(static screen => screen && screen.CanClose());
        if (!notice) return;
        var area = notice.GetAllInChildren<UIButton>()[^1].Rect.ScreenArea;
        Input.Inject(1, TouchPhase.Began, area.Min + area.Size / 2);
        Input.Inject(1, TouchPhase.Ended, area.Min + area.Size / 2);
    }
}
