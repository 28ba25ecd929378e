/*
 * Plays one clip on a ClipPlayer, where Create must run before the clip is first shown because it
 * records the clip that Reset later puts back.
 */
using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>A step that plays an animation clip.</summary>
public sealed class AnimationChainStep : BaseChainStep
{
    [Authored] ClipPlayer? anim = null;
    [Authored] Clip? clip = null;
    [Authored] float crossFadeDuration = 0;
    Clip? originalClip;

    public override void Create() => originalClip = anim != null ? anim.Current : null;
    public override void Prepare() => Show(clip, 0);

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        if (anim == null || clip == null) yield break;
        IsActive = true;
        // Cross-fades only from a clip that is still playing; from an idle player, the clip starts
        // at once.
        anim.Play(clip, anim.IsPlaying ? crossFadeDuration : 0);
        while (anim != null && anim.IsPlaying && anim.IsActiveAndEnabled) yield return null;
        IsActive = false;
    }

    public override void Skip(SkipOverrideSettings? skipSettings)
    {
        if (IsSkipped) return;
        IsSkipped = true;
        if (anim == null || clip == null) return;
        // Both skip types jump to the end, since the settings aren't read. Stopping comes first,
        // then the clip's last moment is shown.
        anim.Stop();
        Show(clip, clip.Length);
    }

    public override void Reset()
    {
        Show(clip, 0);
        if (anim != null && clip != null) anim.Current = originalClip;
    }

    void Show(Clip? shown, float time)
    {
        if (anim == null || shown == null) return;
        anim.Current = shown;
        anim.ClipTime = time;
    }
}
