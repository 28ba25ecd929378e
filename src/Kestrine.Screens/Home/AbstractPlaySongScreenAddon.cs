using System.Collections;

namespace Kestrine.Screens.Home;

/// <summary>A part of the home screen that another feature brings: its template only needs to lie inside the screen's.</summary>
public abstract class AbstractPlaySongScreenAddon : Component
{
    public virtual void TransitionIn() { }
    public virtual void OnTransitionInComplete() { }
    public virtual void TransitionOut() { }
    /// <summary>Shows what the last play brought to this part, while the screen comes in.</summary>
    public virtual IEnumerator ShowRewards(PlaySongScreen playSongScreen) { yield break; }
}
