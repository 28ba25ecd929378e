using System.Collections;
using System.Globalization;

namespace Kestrine.Automation.Plays;

public sealed class WaitUntilSongTimeStep : TrialwickStep<Wait_until_song_time_stepContext>
{
    ITrialwickValue songTime = null!;

    protected override void Setup(Wait_until_song_time_stepContext context) => songTime = ReadValue(context.value());

    protected override IEnumerator? RunCoroutineAction()
    {
        var target = songTime.GetFloatValue();
        Log("Waiting till song time: " + target.ToString("F3", CultureInfo.InvariantCulture));
        yield return WaitUntil(() => resolver.Resolve<GameController>() is { } play && play.SongTime >= target);
    }
}
