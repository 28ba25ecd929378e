using System.Collections;

namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Waits for a tap. Input is unlocked meanwhile.</summary>
public abstract class WaitOnPressChainStep : GroupChainStep
{
    [Inject(Optional = true)] readonly InteractionLocker? interactionLocker = null;

    bool pressed;

    /// <summary>A tap before the wait doesn't count.</summary>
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

/// <summary>Waits for a tap on any of these buttons.</summary>
public sealed class WaitOnButtonChainStep : WaitOnPressChainStep
{
    [Authored] UIButton?[] Buttons = [];

    protected override void OnCreated() => Buttons.TryAddListener(OnPressed);
}

/// <summary>Waits for a tap on a plain button, as some tools have them.</summary>
public sealed class WaitOnUIButtonRedundantChainStep : WaitOnPressChainStep
{
    [Authored] Button Button = null!;

    protected override void OnCreated() => Button.Clicked += OnPressed;
}
