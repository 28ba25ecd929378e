using System.Collections;

namespace Kestrine.Screens.Shop;

/// <summary>Light that passes over an offer now and then: its motions in random order, with pauses of random length.</summary>
public sealed class ShopItemGlint2D : UIElement
{
    [Authored] FlowMotion[] animations = [];
    /// <summary>In seconds.</summary>
    [Authored] float minWaitTime = 0.5f, maxWaitTime = 2;

    protected override void OnEnabled() => StartRoutine(Play());

    IEnumerator Play()
    {
        Random.Shared.Shuffle(animations);
        // So that offers side by side don't keep step.
        var beginsWithPause = Random.Shared.NextSingle() > 0.5f;
        while (true)
        {
            if (beginsWithPause) yield return Pause();
            foreach (var animation in animations)
            {
                yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
                yield return Pause();
            }
            // Without any animation, this may be the only wait in the loop.
            yield return null;
        }
    }

    WaitSeconds Pause() => new(float.Lerp(minWaitTime, maxWaitTime, Random.Shared.NextSingle()));
}
