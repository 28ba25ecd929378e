using System.Collections;

namespace Kestrine.Screens.PlayerName;

/// <summary>A dialog about the player's name. It often follows another dialog, and can wait until that has gone.</summary>
public abstract class PlayerNameDialog : UIDialog
{
    const double SecondsForOthers = 0.3;

    /// <summary>Hidden until the previous dialog has gone, and then shown over a blurred background. Null to appear at once.</summary>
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
