/*
 * Holds a script up until a time or a number of frames has passed, or until the game is ready. The
 * waiting is done in each step's coroutine. Steps that wait for the game yield WaitUntil with a
 * condition that is tested again and again, and log their progress, so that the log shows which
 * condition a stuck script was waiting for.
 */
using System.Collections;
using System.Globalization;

namespace Kestrine.Automation.Interface;

public sealed class WaitStep : TrialwickStep<Wait_stepContext>
{
    TrialwickTimespan duration = null!;

    protected override float TimeoutDuration => -1;
    protected override void Setup(Wait_stepContext context) => duration = new(context.time(), valueFactory);

    /// <summary>
    /// Has no yield of its own, so it isn't an iterator: the message is logged as soon as the
    /// method is called, and Wait supplies the enumerator.
    /// </summary>
    protected override IEnumerator? RunCoroutineAction()
    {
        var seconds = duration.ToTimespan().TotalSeconds;
        Log(string.Create(CultureInfo.InvariantCulture, $"Waiting {seconds} seconds"));
        return Wait(seconds);
    }
}

public sealed class WaitFrameStep : TrialwickStep<Wait_frame_stepContext>
{
    ITrialwickValue frames = null!;

    protected override float TimeoutDuration => TrialwickDefines.MaxStepTimeoutTenMinutes;
    protected override void Setup(Wait_frame_stepContext context) => frames = ReadValue(context.value());

    protected override IEnumerator? RunCoroutineAction()
    {
        var left = frames.GetIntValue();
        if (left < 1) LogError($"Invalid number of frames to yield: {left}");
        Log($"Waiting {left} frames");
        // Each yield lasts one frame. With a count of zero or less the loop doesn't run at all.
        for (; left > 0; left--) yield return null;
    }
}

public sealed class WaitUntilInputEnabledStep : TrialwickStep<Wait_until_input_enabled_stepContext>
{
    protected override float TimeoutDuration => TrialwickDefines.MaxStepTimeoutTenMinutes;

    protected override IEnumerator? RunCoroutineAction()
    {
        Log("Waiting for input enabled");
        yield return WaitUntil(() => InputEnabled);
        Log("Input enabled");
    }
}

public sealed class WaitUntilObjectInteractiveStep : TrialwickStep<Wait_until_object_interactableContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Wait_until_object_interactableContext context) => objectPath = ReadObjectPath(context.object_path());

    protected override IEnumerator? RunCoroutineAction()
    {
        // Find comes first and may return an inactive object. FindActive below is the stricter
        // test.
        yield return WaitUntil(() => objectPath.Find());
        Log("Found object - " + objectPath);
        if (!objectPath.FindActive().Any())
        {
            Log("Waiting until object is active in hierarchy");
            yield return WaitUntil(() => objectPath.FindActive().Any());
        }
        if (!InputEnabled) Log("Waiting until EventSystem is enabled");
        // Tests both conditions together, because the object may have been hidden again while
        // input was disabled.
        yield return WaitUntil(() => objectPath.FindActive().Any() && InputEnabled);
        Log("Object is active and input enabled");
    }
}
