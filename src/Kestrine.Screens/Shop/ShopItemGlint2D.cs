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
        while (true)
        {
            Random.Shared.Shuffle(animations);
            foreach (var animation in animations)
            {
                for (var end = Time.Now + float.Lerp(minWaitTime, maxWaitTime, Random.Shared.NextSingle()); Time.Now < end;)
                    yield return null;
                yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
            }
            // Without any motion there is nothing to wait for.
            yield return null;
        }
    }
}
