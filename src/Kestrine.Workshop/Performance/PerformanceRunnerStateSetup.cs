/*
 * Describes one step of a measurement run, fixed when it is created. PerformanceRunner makes a
 * step for each song and one for the end, and the intro screen shows the song's title and
 * InfoText.
 */
using System.Text;

namespace Kestrine.Workshop.Performance;

/// <summary>
/// The first value is the default, which song steps rely on: they leave State unset.
/// </summary>
public enum ePerformanceState { RunRythmGame, Complete }

/// <summary>A step of a performance measurement: playing one song, or the end.</summary>
public sealed class PerformanceRunnerStateSetup
{
    public ePerformanceState State { get; init; }
    public RunRhythmGameData? RunRhythmGame { get; init; }
    /// <summary>The number of the song, counted from 0.</summary>
    public int TestRunIndex { get; init; }
    public int TestTotalRuns { get; init; }

    public sealed class RunRhythmGameData
    {
        public string Title { get; init; } = "";
        public string ExtraInfo { get; init; } = "";
        public required GameSetup GameSetup { get; init; }

        public string InfoText
        {
            get
            {
                // Read from the setup at each call, so the text shows the settings as they are
                // then.
                var drawn = GameSetup.ActiveRenderSettings;
                StringBuilder text = new();
                // Skipped when empty, so that the text doesn't begin with a blank line.
                if (ExtraInfo != "") text.AppendLine(ExtraInfo);
                text.AppendLine($"RenderCharacters:{drawn.RenderCharacters}");
                text.AppendLine($"RenderEnvironment:{drawn.RenderBackground}");
                text.AppendLine($"RenderInteractions:{drawn.RenderInteractions}");
                return text.ToString();
            }
        }
    }
}
