using Kestrine.Game.Start;
using Kestrine.Rules.Features;
using Kestrine.Rules.Play;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Play;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Shell;

/// <summary>From the first frame to the first thing that the player can do.</summary>
public static class GameStart
{
    /// <summary>With a song's name, or a chart's, straight into that song.</summary>
    public static void Begin(string? song = null)
    {
        GameTemplates.Register();
        TamberLang.Init(Config.LangConfig, new VantorPlayerPrefsStorage());
        DiContainer app = AppContext.Instance.Container;
        AppInstaller.StartSound(app);
        DiContainer session = SessionContext.Create().Container;
        if (song != null) Play(session, song);
    }

    static void Play(DiContainer session, string song)
    {
        BeatmapTemplate? beatmap = Config.SongConfig.Beatmaps.FirstOrDefault(beatmap => beatmap.idLabel == song)
            ?? Config.SongConfig.Beatmaps.FirstOrDefault(beatmap => beatmap.Song?.idLabel == song);
        if (beatmap == null)
        {
            Logger.Warn($"There is no song called \"{song}\". There are: {string.Join(", ", Config.SongConfig.Beatmaps.Select(beatmap => beatmap.idLabel))}");
            return;
        }
        GameSetup setup = GameSetup.CreateSimple(beatmap, null, session.Resolve<FeatureFlags>());
        setup.GameOverFlowType = typeof(DebugRhythmGameFlowListener);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
    }
}
