using System.Collections;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// A bot that plays one song with simulated fingers, from the intro to the end. It neither starts the song nor leaves its results.
/// </summary>
public sealed class SongAutoRunner : GameAutoRunner
{
    public override IEnumerator Run()
    {
        yield return WaitUntil("No song began", static () => ResolveFromRhythmGameContext<GameController>() is { } play && play);
        Bot bot = new(DiSceneContext.Current!.Container);
        while (bot.Controller && bot.Controller.CurrentState < GameControllerState.SongCompleteWaitingForResults)
        {
            bot.PlayOn();
            yield return null;
        }
    }
}
