using System.Collections;

namespace Quillon.UI.Scenery;

/// <summary>Attaches its object, such as dust or a sky, to the main camera.</summary>
public sealed class AttachToCamera : Component
{
    /// <summary>Seconds to wait before the object is attached, since the camera may be created after it.</summary>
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
        Object.LocalPosition = offset;
        Object.LocalRotation = Quaternion.Identity;
        Object.LocalScale = Vector3.One;
    }
}
