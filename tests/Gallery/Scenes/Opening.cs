using Kestrine.Screens.Popups;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>
/// The game's first start: the company's logo, the title, the privacy notice and the privacy policy, and then the question for the player's
/// taste.
/// </summary>
public sealed class Opening : GalleryScene
{
    bool hasRead;

    public override float Duration => 10;

    public override void Build()
    {
        new VantorPlayerPrefsStorage().DeleteKey("privacyNoticeAccepted");
        GameStart.Open();
    }

    public override void Update(float time)
    {
        if (time < 5) return;
        var notice = AppContext.Instance.Container.Resolve<GameCanvas>()!.Screens.OfType<GDPRPrivacyScreen>().FirstOrDefault(
            static screen => screen && screen.CanClose());
        if (!notice) return;
        if (!hasRead) AppContext.Instance.Container.Resolve<LegalTexts>()!.ShowPrivacyPolicy();
        hasRead = true;
        if (time < 6) return;
        // Closes the privacy policy first, since it covers the notice.
        var read = AppContext.Instance.Container.Resolve<GameCanvas>()!.Screens.OfType<InfoPopupDialog>().FirstOrDefault();
        if (read) Tap(read.GetInChildren<UIButton>()!);
        else Tap(notice.GetAllInChildren<UIButton>()[^1]);
    }

    static void Tap(UIButton button)
    {
        var area = button.Rect.ScreenArea;
        Input.Inject(1, TouchPhase.Began, area.Min + area.Size / 2);
        Input.Inject(1, TouchPhase.Ended, area.Min + area.Size / 2);
    }
}
