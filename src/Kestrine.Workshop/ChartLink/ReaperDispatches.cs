using System.Globalization;

namespace Kestrine.Workshop.ChartLink;

// Each of these signals carries a song time in seconds.
public sealed class ReaperPlaySignal : Signal<float>;
public sealed class ReaperStopSignal : Signal<float>;
public sealed class ReaperScrubSignal : Signal<float>;

public readonly record struct ReaperLoadTrackEvent(string TrackName);

public readonly record struct ReaperBeatmapChangedEvent(string MidiData);

/// <summary>Dispatched when the chart that is being played was replaced.</summary>
public sealed class BeatmapUpdatedSignal : Signal;

/// <summary>
/// Handles the workstation's instructions in the menus, where only an instruction that names a song is wanted. Later instructions wait
/// until that song plays; earlier ones were for another song, and are dropped.
/// </summary>
public sealed class ReaperLoadBeatmapDispatch(Signal<ReaperLoadTrackEvent> reaperLoadTrackEvent) : IReaperDispatch
{
    public const string REAPER_COMMAND_TRACK_NAME = "tn";

    public static bool IsName(string instruction) => instruction.StartsWith(REAPER_COMMAND_TRACK_NAME, StringComparison.Ordinal);

    public bool Wants(string instruction) => IsName(instruction);

    public bool Dispatch(string instruction)
    {
        if (!Wants(instruction)) return false;
        reaperLoadTrackEvent.Dispatch(new(GetArgument(instruction)));
        return true;
    }

    public static string GetArgument(string instruction) => instruction.Split(':') is [_, var argument, ..] ? argument : "";
}

/// <summary>Handles the workstation's instructions in a song: they control its position, and its chart.</summary>
public sealed class ReaperGameStartDispatch(
    GameController gameController, ReaperPlaySignal reaperPlaySignal, ReaperStopSignal reaperStopSignal,
    ReaperScrubSignal reaperScrubSignal, Signal<ReaperBeatmapChangedEvent> beatmapChangedEvent) : IReaperDispatch
{
    public const string REAPER_COMMAND_PLAY = "pl", REAPER_COMMAND_STOP = "st", REAPER_COMMAND_PLAYBACK_POSITION = "pp",
        REAPER_COMMAND_CHANGE_POS = "cp", REAPER_COMMAND_BEATMAP_CHANGED = "md";

    public static bool IsPosition(string instruction) =>
        instruction.StartsWith(REAPER_COMMAND_PLAYBACK_POSITION, StringComparison.Ordinal)
        || instruction.StartsWith(REAPER_COMMAND_CHANGE_POS, StringComparison.Ordinal);

    /// <summary>Instructions are only handled while the song plays, not before, nor while it is paused.</summary>
    public bool Wants(string instruction) => gameController.CurrentState == GameControllerState.Playing;

    public bool Dispatch(string instruction)
    {
        switch (instruction.Length < 2 ? "" : instruction[..2])
        {
            case REAPER_COMMAND_PLAY: reaperPlaySignal.Dispatch(GetTime(instruction)); return true;
            case REAPER_COMMAND_STOP: reaperStopSignal.Dispatch(GetTime(instruction)); return true;
            case REAPER_COMMAND_PLAYBACK_POSITION or REAPER_COMMAND_CHANGE_POS:
                reaperScrubSignal.Dispatch(GetTime(instruction));
                return true;
            case REAPER_COMMAND_BEATMAP_CHANGED:
                beatmapChangedEvent.Dispatch(new(instruction[(instruction.IndexOf(':') + 1)..]));
                return true;
            // This instruction asks for a song to begin, which has already happened.
            case ReaperLoadBeatmapDispatch.REAPER_COMMAND_TRACK_NAME: return true;
            default: return false;
        }
    }

    /// <summary>Returns an instruction's song time, which has a decimal point whatever the language of this machine.</summary>
    static float GetTime(string instruction)
    {
        var time = float.Parse(ReaperLoadBeatmapDispatch.GetArgument(instruction), CultureInfo.InvariantCulture);
        return float.IsFinite(time) ? Math.Max(0, time) : throw new FormatException("That is no time in a song");
    }
}
