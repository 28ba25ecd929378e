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
    /// <summary>Makes everything that lives as long as a session; nothing is shown yet.</summary>
    public static DiContainer Begin()
    {
        GameTemplates.Register();
        TamberLang.Init(Config.LangConfig, new VantorPlayerPrefsStorage());
        AppInstaller.StartServices(AppContext.Instance.Container);
        return SessionContext.Create(new DiInstallerCallback(container =>
        {
            container.BindCommand<Signal<GotoMainMenu_Event>, GotoMainMenu_Command, GotoMainMenu_Event>();
            container.Bind<PopupListenerAppContext>();
        })).Container;
    }

    public static void ShowSongs() => Begin().Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));

    /// <summary>Straight into a song, by its name or that of one of its charts.</summary>
    public static void PlaySong(string name)
    {
        DiContainer session = Begin();
        BeatmapTemplate? beatmap = Config.SongConfig.Beatmaps.FirstOrDefault(beatmap => beatmap.idLabel == name)
            ?? Config.SongConfig.Beatmaps.FirstOrDefault(beatmap => beatmap.Song?.idLabel == name);
        if (beatmap == null)
        {
            Logger.Warn($"There is no song called \"{name}\". There are: {string.Join(", ", Config.SongConfig.Beatmaps.Select(beatmap => beatmap.idLabel))}");
            session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
            return;
        }
        GameSetup setup = GameSetup.CreateSimple(beatmap, null, session.Resolve<FeatureFlags>());
        setup.GameOverFlowType = typeof(DebugRhythmGameFlowListener);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
    }
}
