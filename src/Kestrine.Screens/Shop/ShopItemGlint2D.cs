using System.Collections;

namespace Kestrine.Screens.Shop;

/// <summary>Lets light pass over an offer now and then. The animations are played in random order, with pauses of random length.</summary>
public sealed class ShopItemGlint2D : UIElement
{
    [Authored] FlowMotion[] animations = [];
    /// <summary>The shortest and the longest pause, in seconds.</summary>
    [Authored] float minWaitTime = 0.5f, maxWaitTime = 2;

    protected override void OnEnabled() => StartRoutine(Play());

    IEnumerator Play()
    {
        Random.Shared.Shuffle(animations);
        // Some elements begin with a pause, so that neighbouring offers aren't animated at the same time.
        var beginsWithPause = Random.Shared.NextSingle() > 0.5f;
        while (true)
        {
            if (beginsWithPause) yield return Pause();
            foreach (var animation in animations)
            {
                yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
                yield return Pause();
            }
            // This wait is needed in case there are no animations. Without it, the loop would block the game.
            yield return null;
        }
    }

    WaitSeconds Pause() => new(float.Lerp(minWaitTime, maxWaitTime, Random.Shared.NextSingle()));
}
