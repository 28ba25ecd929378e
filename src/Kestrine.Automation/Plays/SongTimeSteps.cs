/*
 * Holds a script back until the song's clock has reached a given number of seconds or beats. Each
 * step stores its number in Setup, and the shared coroutine waits for a GameController, converts
 * the number with SecondsPerUnit and compares it with SongTime.
 */
using System.Collections;
using System.Globalization;
using Kestrine.Automation.GameSteps;

namespace Kestrine.Automation.Plays;

/// <summary>Waits until the song reaches a certain moment. If the play hasn't begun yet, waits for that first.</summary>
public abstract class SongMomentStep<T> : GameTrialwickStep<T> where T : ParserRuleContext
{
    protected ITrialwickValue value = null!;

    protected abstract string Unit { get; }
    protected virtual double SecondsPerUnit => 1;

    protected override IEnumerator? RunCoroutineAction()
    {
        var target = value.GetFloatValue();
        Log($"Waiting till song {Unit}: {target.ToString("F3", CultureInfo.InvariantCulture)}");
        GameController? play = null;
        yield return WaitUntil(() => (play = resolver.Resolve<GameController>()) != null);
        // Read only once a play exists, since the beat step needs the play's BeatmapInstance for
        // it. At 0.5 seconds per beat, beat 8 becomes 4 seconds.
        var seconds = target * SecondsPerUnit;
        // A moment that has already passed ends the wait too.
        yield return WaitUntil(() => play!.SongTime >= seconds);
    }
}

public sealed class WaitUntilSongTimeStep : SongMomentStep<Wait_until_song_time_stepContext>
{
    protected override string Unit => "time";
    protected override void Setup(Wait_until_song_time_stepContext context) => value = ReadValue(context.value());
}

public sealed class WaitUntilSongBeatStep : SongMomentStep<Wait_until_song_beat_stepContext>
{
    protected override string Unit => "beat";
    protected override double SecondsPerUnit => resolver.Need<BeatmapInstance>().BeatIndexToSeconds;
    protected override void Setup(Wait_until_song_beat_stepContext context) => value = ReadValue(context.value());
}
