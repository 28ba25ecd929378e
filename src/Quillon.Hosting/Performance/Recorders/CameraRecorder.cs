using System.Numerics;
using Vantor.Graphics;

namespace Quillon.Hosting.Performance.Recorders;

public sealed class CameraBucket(string eventName, Dictionary<string, string>? customEventData) : SampledEvent(eventName, customEventData)
{
    public List<Vector3> Position { get; } = new(RecorderContants.DefaultBucketSize);
    public List<Vector3> Forward { get; } = new(RecorderContants.DefaultBucketSize);
}

/// <summary>
/// Records a camera's position and direction, so that the views of slow frames can be found again. Each camera has its own events.
/// </summary>
public sealed class CameraRecorder(Camera? camera = null) : SamplingRecorder<CameraBucket>(static (name, data) => new(name, data))
{
    const string CameraKey = "camera";

    Camera? cam = camera ? camera : Camera.Main;

    public void SetCamera(Camera? camera) => cam = camera;

    public override void Collect()
    {
        if (!cam) return;
        AddToActive(cam.Object.Position, static bucket => bucket.Position);
        AddToActive(cam.Object.Forward, static bucket => bucket.Forward);
    }

    /// <summary>Adds the camera's name to a copy of the data, since the caller's own data are also used for other recorders.</summary>
    protected override void SetActive(string eventName, Dictionary<string, string>? customEventData, bool active)
    {
        if (cam) base.SetActive(eventName, new(customEventData ?? []) { [CameraKey] = cam.Object.Name }, active);
    }
}
