using System.Collections;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Home;

/// <summary>The song in focus, and the button that everybody looks for.</summary>
public sealed class PlaySongScreen : UIScreen
{
    [Inject] readonly PlaySongScreenController controller = null!;
    [Inject] readonly PlaySongScreenModel model = null!;

    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] GradeDisplayElement bestScoreElement = null!;
    [Authored] TamberText bestScoreLabel = null!;
    [Authored] UIButton playButton = null!;
    [Authored] UIButton albumArtworkButton = null!;
    [Authored] FlowMotion animateInQuick = null!;
    [Authored] FlowMotion animateOut = null!;

    public override string AnalayticsTrackingName => "MainSongScreen";

    protected override void OnCreated()
    {
        playButton.AddListener(() => controller.TryPlaySong());
        albumArtworkButton.AddListener(() => controller.TryPlaySong());
    }

    public void SetSong(BeatmapTemplate? beatmap)
    {
        playButton.Object.Active = beatmap != null;
        if (beatmap == null) return;
        eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.SongWithSprial));
        songInfoElement.Setup(beatmap);
        bestScoreElement.Setup(model.CurrentBeatmapTO);
        bestScoreLabel.Object.Active = model.Score > 0;
        bestScoreLabel.SetLoc(model.Score);
    }

    protected override IEnumerator TransitionIn()
    {
        animateOut.Skip();
        yield return animateInQuick.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    protected override IEnumerator TransitionOut()
    {
        animateInQuick.Skip();
        yield return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }
}
