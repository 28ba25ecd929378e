using System.Collections;

namespace Quillon.UI.Scenery;

/// <summary>Goes where the main camera goes: dust, or a sky.</summary>
public sealed class AttachToCamera : Component
{
    /// <summary>In seconds. The camera may come after it.</summary>
    const double Delay = 0.1;

    [Authored] Vector3 offset;

    protected override void OnStarted() => StartRoutine(Attach());

    IEnumerator Attach()
    {
        yield return new WaitSeconds(Delay);
        if (MainCamera.Find() is not { } camera)
        {
            Object.Destroy();
            yield break;
        }
        Object.SetParent(camera.Object, keepWorldPlacement: false);
        (Object.LocalPosition, Object.LocalRotation, Object.LocalScale) = (offset, Quaternion.Identity, Vector3.One);
    }
}
