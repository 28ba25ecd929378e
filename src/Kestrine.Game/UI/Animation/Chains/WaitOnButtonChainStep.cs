using System.Collections;

namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Waits for a tap on one of its buttons, which answer although input is locked.</summary>
public sealed class WaitOnButtonChainStep : GroupChainStep
{
    [Inject(Optional = true)] readonly InteractionLocker? interactionLocker = null;

    [Authored] UIButton?[] Buttons = [];
    bool pressed;

    protected override void OnCreated() => Buttons.TryAddListener(OnPressed);

    /// <summary>A tap before the wait doesn't count.</summary>
    void OnPressed() => pressed |= IsActive;

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        IsActive = true;
        pressed = false;
        interactionLocker?.ForceUnlock();
        try
        {
            while (!pressed)
                yield return null;
        }
        finally
        {
            interactionLocker?.ResumeLock();
        }
        IsActive = false;
    }
}
