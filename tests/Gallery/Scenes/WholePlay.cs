/*
 * Starts the game and a song, lets the bot play ahead unseen up to the chosen moment, and then
 * shows the play from there. Build does all of the waiting by running frames itself; Update only
 * keeps the bot going. Derived scenes can choose another chart, beginning or beatmap.
 */
using Gallery.Play;
using Kestrine.Game.Play;
using Kestrine.Game.Play.Notes;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Screens;
using Kestrine.Game.Configuration;
using Kestrine.Model.Songs;
using Kestrine.Rules.Features;
using Kestrine.Rules.Play;
using Kestrine.Screens.Play;
using Kestrine.Screens.Shell;
using Quillon.Framework.Contexts;

namespace Gallery.Scenes;

/// <summary>The game itself with the bot at it, from a song's best moment on.</summary>
public class WholePlay : GalleryScene
{
    Bot? _bot;

    protected virtual string Chart => "glass_tides-medium";
    /// <summary>Seconds of the song.</summary>
    protected virtual double Begin => 43.8;
    public override float Duration => 4;

    public override void Build()
    {
        GameStart.Begin();
        DiContainer session = SessionContext.Current!.Container;
        GameSetup setup = GameSetup.CreateSimple(FindBeatmap(), null, session.Resolve<FeatureFlags>());
        setup.GameOverFlowType = typeof(DebugRhythmGameFlowListener);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
        GameController? controller = null;
        double? step = Time.Step;
        // A null controller doesn't match the pattern either, so frames run until the game's
        // context exists and its controller has reached the intro or the song.
        for (; controller is not { CurrentState: GameController.StateType.SongIntro or GameController.StateType.Playing }; Engine.Frame())
            controller = DiSceneContext.Current ? DiSceneContext.Current.Container.Resolve<GameController>() : null;
        DiContainer play = DiSceneContext.Current!.Container;
        _bot = new(play);
        // Nobody looks yet.
        Camera camera = play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        camera.Enabled = false;
        // Long steps of 0.05 seconds shorten the way: 43.8 seconds of song take about 876 frames.
        // The old step returns before anything is shown.
        Time.Step = 1 / 20.0;
        while (controller.CurrentState != GameController.StateType.Playing || controller.SongTime < Begin)
        {
            _bot.Play();
            Engine.Frame();
        }
        Time.Step = step;
        camera.Enabled = true;
    }

    protected virtual BeatmapTemplate FindBeatmap() => Config.SongConfig.Beatmaps.First(beatmap => beatmap.idLabel == Chart);

    public override void Update(float time) => _bot!.Play();
}
