using System.Collections;

namespace Kestrine.Screens.PlayerName;

/// <summary>A dialog about the player's name. It often follows another dialog, and can wait until that one has closed.</summary>
public abstract class PlayerNameDialog : UIDialog
{
    const double SecondsForOthers = 0.3;

    /// <summary>
    /// The dialog's content. It is hidden until the previous dialog has closed, and then appears over a blurred background. If null, the
    /// dialog appears at once.
    /// </summary>
    [Authored] SceneObject? visuals = null;

    protected bool TakesItsTime => visuals;

    protected override IEnumerator TransitionIn()
    {
        if (visuals)
        {
            visuals.Active = false;
            yield return new WaitSeconds(SecondsForOthers);
            EnableBackgroundBlur();
            visuals.Active = true;
        }
        yield return base.TransitionIn();
    }
}
