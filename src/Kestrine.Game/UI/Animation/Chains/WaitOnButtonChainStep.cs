using System.Collections;

namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Waits for a tap. Input is unlocked meanwhile.</summary>
public abstract class WaitOnPressChainStep : GroupChainStep
{
    [Inject(Optional = true)] readonly InteractionLocker? interactionLocker = null;

    bool pressed;

    /// <summary>Ends the wait. Taps are ignored while the step isn't active.</summary>
    protected void OnPressed() => pressed |= IsActive;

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

/// <summary>Waits for a tap on any of its buttons.</summary>
public sealed class WaitOnButtonChainStep : WaitOnPressChainStep
{
    [Authored] UIButton?[] Buttons = [];

    protected override void OnCreated() => Buttons.TryAddListener(OnPressed);
}

/// <summary>Waits for a tap on a plain <see cref="Button"/>, which only some developers' tools use.</summary>
public sealed class WaitOnUIButtonRedundantChainStep : WaitOnPressChainStep
{
    [Authored] Button Button = null!;

    protected override void OnCreated() => Button.Clicked += OnPressed;
}
