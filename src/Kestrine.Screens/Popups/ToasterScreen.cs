namespace Kestrine.Screens.Popups;

/// <summary>Shows a toast for a while, without locking input.</summary>
public sealed class ToasterScreen : UIAnimationScreen
{
    const float DefaultTime = 2;

    [Authored] ToasterElement toaster = null!;

    double? hideTime;

    public ToasterElement GetToaster() => toaster;
    public override bool ShouldLockInteractionDuringTransition => false;

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        hideTime = Time.Now
            + (gameConfig?.DeeplinkRewardSettings.toasterStayOnScreenDurationSecs is > 0 and var configured ? configured : DefaultTime);
    }

    protected override void OnUpdate()
    {
        // The toast stays in front, even if a dialog opens after it.
        if (State != ScreenState.Inactive) Object.SiblingIndex = int.MaxValue;
        // The state is checked, too: if a toast was closed early, its <c>hideTime</c> is still set.
        if (State != ScreenState.Active || hideTime is not { } end || Time.Now < end) return;
        hideTime = null;
        Close();
    }
}
