/*
 * Plays a song with a bot for a few seconds, jumps to its results, and then taps two buttons
 * there. Build does all the waiting, so the scene starts with the results screen present. Update
 * works through a timed list of taps and remembers in a counter how many are done.
 */
using Kestrine.Game.Start;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Play;
using Kestrine.Screens.Results;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Shuffle;

namespace Gallery.Scenes;

/// <summary>The results of a play. The player asks for another suggested song, and plays it.</summary>
public class OneMoreSong : GalleryScene
{
    int taps;

    public override float Duration => 8;

    public override void Build()
    {
        var session = GameStart.Begin();
        // Subclasses can change the session here, before its songs are read and the play starts.
        Prepare(session);
        var songs = session.Resolve<UserBeatmaps>()!.Songs;
        songs[1].PlayedCount = 5;
        session.Resolve<ShufflePlayController>()!.SetNewCurrentSong(
            songs[0].template, ShufflePlayController.MoveCurrentType.MoveCurrentToPrevious, refreshVisuals: false);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(session.Resolve<PlaySetups>()!.Create(songs[0].template!)));
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        Bot bot = new(DiSceneContext.Current!.Container);
        // The condition does work too: each check lets the bot play, until the song is past six
        // seconds.
        Await(() =>
        {
            bot.Play();
            return bot.Controller.SongTime > 6;
        });
        bot.Controller.GoStraightToResults();
        Await(() => SceneObject.FindAll<SongResultsScreen>().Length > 0);
    }

    protected virtual void Prepare(DiContainer session) { }

    public override void Update(float time)
    {
        // Skips the taps already made and takes those now due. At 5 seconds only "Other" is
        // tapped, and a first call at 7 would tap both in order.
        foreach (var (at, button) in new[] { (4.6f, "Other"), (6.2f, "Next") }.Skip(taps).TakeWhile(tap => time >= tap.Item1))
        {
            taps++;
            SceneObject.FindAll<UIButton>().First(found => found.Name == button && found.GetInParents<SongResultsScreen>()).OnTapped();
        }
    }
}
