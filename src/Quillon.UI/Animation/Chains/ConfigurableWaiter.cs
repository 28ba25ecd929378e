namespace Quillon.UI.Animation.Chains;

/// <summary>Waits for the player's input, or for a certain time.</summary>
public sealed class ConfigurableWaiter
{
    [Authored] ContinueMode continueMode = default;
    [Authored] float continueDelay = 0;
    [Authored] Button? continueButton = null;

    float timeCountdown;
    bool continueEvent;
    int lastWaitFrame = -1;

    public static ConfigurableWaiter After(float seconds) =>
        new() { continueMode = ContinueMode.ContinueAfterTime, continueDelay = seconds };

    public bool AwaitInput => continueMode != ContinueMode.ContinueAutomatically;
    public float Delay => continueMode == ContinueMode.ContinueAfterTime ? continueDelay : 0;

    public void StartWait()
    {
        continueEvent = false;
        timeCountdown = continueDelay;
        if (continueMode == ContinueMode.ContinueOnButton) ChainInput.Listen(continueButton, ContinueEvent);
    }

    public void EndWait()
    {
        if (continueButton != null) continueButton.Clicked -= ContinueEvent;
        lastWaitFrame = Time.FrameCount;
    }

    public void ContinueEvent() => continueEvent = true;

    /// <summary>Reduces the remaining delay, and returns whether the wait is over.</summary>
    public bool DidContinueInputOccur(float deltaTime)
    {
        timeCountdown -= deltaTime;
        return continueMode switch
        {
            ContinueMode.ContinueAutomatically => true,
            // The press that ended the previous wait must not end this one, too.
            ContinueMode.ContinueOnAnyInput => ChainInput.WentDown && Time.FrameCount != lastWaitFrame || continueEvent,
            ContinueMode.ContinueAfterTime => timeCountdown <= 0,
            ContinueMode.ContinueOnButton or ContinueMode.ContinueOnEvent => continueEvent,
            // All valid modes are handled above.
            _ => throw new NotSupportedException("continueMode not implemented: " + continueMode),
        };
    }
}
