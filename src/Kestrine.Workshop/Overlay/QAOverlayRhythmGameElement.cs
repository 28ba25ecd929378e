namespace Kestrine.Workshop.Overlay;

/// <summary>A panel for the song that is being played.</summary>
public sealed class QAOverlayRhythmGameElement : QAOverlayElement
{
    const float Ahead = 10;

    [Inject] readonly DeviceSettings deviceSettings = null!;

    TamberText song = null!;
    UIToggle allFlawless = null!, slowPlayback = null!;

    static DiContainer? RhythmGameContainer => DiSceneContext.Current is { } scene && scene ? scene.Container : null;
    static GameController? GameController => RhythmGameContainer?.Resolve<GameController>();

    PlayerPrefKeyItem<bool> AllFlawless => deviceSettings.Developer.DebugSettings_RhythmGameAllFlawless;
    PlayerPrefKeyItem<bool> SlowPlayback => deviceSettings.Developer.DebugSettings_RhythmGameSlowPlayback;

    protected override void Setup(ToolList controls)
    {
        song = controls.Status();
        var row = controls.Row();
        row.Button("Skip 10 s", () => Act("Debug: Skipping Ahead", static play => play.CanSkipSong, static play =>
        {
            play.OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
            play.SkipAhead(Ahead);
        }));
        row.Button("To the end", () => Act("Debug: Finishing Song", static play => play.CanSkipSong, static play =>
        {
            play.OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
            play.SkipToEndOfSong();
        }));
        allFlawless = Switch("Notes play themselves, flawlessly", AllFlawless);
        slowPlayback = Switch("Slow playback (songs keep their speed as yet)", SlowPlayback);
        row.Button("Fail", () => Act("Debug: Fail", static play => play.CanFailSong, static play => play.GoStraightToResults()));

        UIToggle Switch(string text, PlayerPrefKeyItem<bool> setting) => controls.Toggle(text, setting.Value, isOn =>
        {
            if (isOn != setting.Value) setting.Value = isOn;
        });
    }

    protected override void Refresh()
    {
        // Bots and the chart tools change these settings, too.
        allFlawless.IsOn = AllFlawless.Value;
        slowPlayback.IsOn = SlowPlayback.Value;
        if (RhythmGameContainer?.Resolve<GameSetup>()?.BeatMap is { Song: { } played } beatmap)
            song.SetLocalisedText(
                $"{Lang.Tran(played.SongTitleLoc)}, song {played.id}, beatmap {beatmap.id}, {beatmap.BeatmapVariantReference?.idLabel}");
        else song.SetLocalisedText("No song is being played.");
    }

    void Act(string what, Predicate<GameController> canAct, Action<GameController> act)
    {
        if (GameController is { } play && canAct(play))
        {
            EngineLog.Info(what);
            act(play);
            cheats.Say(what);
        }
        else cheats.Say("No song is being played.");
        Refresh();
    }
}
