/*
 * Checks object paths and moves scroll lists on behalf of test scripts. Setup copies the script's
 * arguments into fields, and the action methods use those fields later, so Setup has to run first.
 * Both scrolling steps build on ScrollStep, which hides whether a list is vertical or horizontal
 * and does the movement. Its scrollTo flag, set in each Setup, decides between gliding and
 * jumping. The text search asks Labels.Find for a match after each small move, then hands the
 * label it found to ScrollTo.
 */
using System.Collections;
using Quillon.UI.Lists;

namespace Kestrine.Automation.Interface;

/// <summary>Tests an object's path part by part, and reports the first part at which no object is found.</summary>
public sealed class FindWhenPathFailsStep : TrialwickStep<Find_when_path_fails_stepContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Find_when_path_fails_stepContext context) => objectPath = ReadObjectPath(context.object_path());

    /// <summary>
    /// Tries ever longer prefixes: for "A/B/C" it looks up "A", then "A/B", then "A/B/C". The first
    /// one without an object is reported, which shows where the path breaks.
    /// </summary>
    protected override void RunAction()
    {
        var parts = objectPath.ToString().Split('/', StringSplitOptions.RemoveEmptyEntries);
        for (var length = 1; length <= parts.Length; length++)
        {
            var path = string.Join('/', parts[..length]);
            if (new TrialwickObjectPath(valueFactory.CreateFromString(path)).Find()) continue;
            LogError("Object path fails at this path: " + path);
            return;
        }
        Log("Object path is correct: " + objectPath);
    }
}

/// <summary>A step that moves a list. The list scrolls for a second, or jumps to its new position.</summary>
public abstract class ScrollStep<T> : TrialwickStep<T> where T : ParserRuleContext
{
    protected bool scrollTo;

    protected override float TimeoutDuration => 120;

    protected static float GetScrollVal(ScrollView scrollRect) =>
        scrollRect.Vertical ? scrollRect.NormalizedPosition.Y : scrollRect.NormalizedPosition.X;

    /// <summary>
    /// Stops the list first, so that motion still under way doesn't add to the new position. The
    /// position on the other axis is kept.
    /// </summary>
    protected static void SetScrollVal(ScrollView scrollRect, float val)
    {
        scrollRect.StopMoving();
        var position = scrollRect.NormalizedPosition;
        scrollRect.NormalizedPosition = scrollRect.Vertical ? position with { Y = val } : position with { X = val };
    }

    /// <summary>Scrolls until the target is in the middle, or as close to it as the list goes.</summary>
    protected IEnumerator ScrollTo(ScrollView scrollRect, UIRect target)
    {
        var end = scrollRect.Vertical ? scrollRect.GetNormalizedVerticalScrollPositionFor(target, 0.5f)
            : scrollRect.GetNormalizedHorizontalScrollPositionFor(target, 0.5f);
        var start = GetScrollVal(scrollRect);
        // The timer starts at one frame's time, so the first frame already moves. If scrollTo is
        // false, the loop is skipped and the line after it makes the jump.
        for (var timer = Time.Delta; scrollTo && timer < 1; timer += Time.Delta)
        {
            SetScrollVal(scrollRect, float.Lerp(start, end, timer));
            yield return null;
        }
        // The loop ends before the timer reaches 1, so its last position falls short of the end.
        // This sets it exactly.
        SetScrollVal(scrollRect, end);
    }
}

public sealed class ScrollToObjectStep : ScrollStep<Scroll_to_stepContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Scroll_to_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        scrollTo = context.scroll_or_snap().SCROLL() != null;
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        if (objectPath.GetNearest<ScrollView>() is not { } scrollRect || objectPath.GetNearest<UIRect>() is not { } target)
        {
            LogError($"Cannot find object - {objectPath}{objectPath.Diagnose(typeof(ScrollView))}");
            yield break;
        }
        Log("Scrolling to object: " + objectPath);
        yield return ScrollTo(scrollRect, target);
    }
}

/// <summary>
/// Scrolls through a list until a text shows up in it. If the list grows meanwhile, the search begins again at the start.
/// </summary>
public sealed class ScrollUntilTextStep : ScrollStep<Scroll_until_text_stepContext>
{
    /// <summary>
    /// A full sweep makes 50 moves with a pause of 0.05 seconds after each, so it takes at least
    /// 2.5 seconds.
    /// </summary>
    const int Steps = 50;
    const float StepTakes = 0.05f;

    TrialwickObjectPath scrollObjectPath = null!;
    TrialwickObjectPath? under;
    ITrialwickValue scrollUntilTextValue = null!;

    protected override void Setup(Scroll_until_text_stepContext context)
    {
        scrollObjectPath = ReadObjectPath(context.object_path(0));
        scrollUntilTextValue = ReadValue(context.value());
        scrollTo = context.scroll_or_snap().SCROLL() != null;
        if (context.UNDER() != null) under = ReadObjectPath(context.object_path(1));
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        // A list without content fails here too, since its size is needed below.
        if (scrollObjectPath.GetNearest<ScrollView>() is not { Content: { } content } scrollRect)
        {
            LogError($"Cannot find scroll element - {scrollObjectPath}{scrollObjectPath.Diagnose(typeof(ScrollView))}");
            yield break;
        }

        var root = TrialwickObjectPath.Describe(scrollRect.Object);
        var text = scrollUntilTextValue.GetStringValue();
        if (under != null) root += "/.../" + under;
        var start = GetScrollVal(scrollRect);
        var size = content.Area.Size;
        // Heads for the end that is farther away: from 0.2 to 1, but from 0.5 or more to 0.
        var far = start < 0.5f ? 1f : 0;

        for (var step = 0; ; step++)
        {
            if (Labels.Find(root, text, static label => label.Text, valueFactory).FirstOrDefault() is { } found)
            {
                // ScrollTo works out its end position after this pause, from the layout as it is
                // then.
                yield return new WaitSeconds(1);
                yield return ScrollTo(scrollRect, found.Rect);
                yield break;
            }
            if (Vector2.Distance(content.Area.Size, size) > 0.01f)
            {
                size = content.Area.Size;
                // The loop's increment turns -1 into 0, so the next pass is a full new sweep from
                // the start.
                step = -1;
                SetScrollVal(scrollRect, start);
                continue;
            }
            // Step 49 has moved the list to the far end. Pass 50 still searches there before
            // giving up.
            if (step == Steps)
            {
                LogError("Scrolled to end of list and didn't find text - " + text);
                yield break;
            }

            // From 0.2 towards 1, step 0 moves to 0.216 and step 49 to 1. These moves are jumps
            // even if scrollTo is set, which affects only the final centring.
            SetScrollVal(scrollRect, float.Lerp(start, far, (step + 1f) / Steps));
            yield return new WaitSeconds(StepTakes);
        }
    }
}
