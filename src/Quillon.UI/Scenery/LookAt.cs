namespace Quillon.UI.Scenery;

/// <summary>
/// Turns a character's head and eyes towards a target, within limits of angle and speed. This changes the pose that animations have set.
/// </summary>
public sealed class LookAt : Component
{
    const float SameRotation = 0.999999f;

    [Authored] SceneObject? target = null;
    /// <summary>How far the head and the eyes follow the target, from 0 (not at all) to 1.</summary>
    [Authored] float weight = 1;
    [Authored] bool autoInitJoints = true;
    [Authored] SceneObject? headJoint = null;
    [Authored] SceneObject?[] eyeBalls = [];
    /// <summary>The maximum speeds, in degrees per second.</summary>
    [Authored] float headSpeed = 250, eyeSpeed = 800;
    /// <summary>The head's fraction of the rotation. The eyes turn by the remaining angle.</summary>
    [Authored] float headInfluence = 0.25f;
    /// <summary>The maximum angles around each axis, in degrees.</summary>
    [Authored] Vector3 headLimit = new(30, 35, 10), eyeLimit = new(10, 15, 10);
    [Authored] string headName = "bn_head", leftEyeName = "bn_l_eye", rightEyeName = "bn_r_eye";

    Quaternion headStart = Quaternion.Identity, headLastRot = Quaternion.Identity;
    Quaternion[] eyeStart = [], eyeAnimPose = [], eyeLastRot = [];
    Camera? mainCam;

    protected override void OnStarted()
    {
        if (autoInitJoints) InitJoints();
    }

    public void InitJoints()
    {
        eyeBalls = [Find(Object, leftEyeName), Find(Object, rightEyeName)];
        if (Find(Object, headName) is { } head) headJoint = head;
        if (headJoint)
        {
            headStart = headJoint.LocalRotation;
            headLastRot = headJoint.Rotation;
        }
        eyeStart = [.. eyeBalls.Select(static eye => eye ? eye.LocalRotation : Quaternion.Identity)];
        eyeAnimPose = [.. eyeBalls.Select(static eye => eye ? eye.Rotation : Quaternion.Identity)];
        eyeLastRot = [.. eyeAnimPose];
    }

    /// <summary>Searches an object and its active children. If several have the name, returns the last one.</summary>
    static SceneObject? Find(SceneObject from, string name)
    {
        var found = from.Name == name ? from : null;
        foreach (var child in from.Children)
            if (child.Active && Find(child, name) is { } below) found = below;
        return found;
    }

    static SceneObject? FindFirst(SceneObject from, string name) =>
        from.Name == name ? from : from.Children.Select(child => FindFirst(child, name)).FirstOrDefault(static found => found);

    /// <summary>Makes this character look into the left eye of another one.</summary>
    public void LookAtCharacter(SceneObject character)
    {
        if (FindFirst(character, leftEyeName) is { } eye) target = eye;
    }

    public void LookAtcamera()
    {
        if (!mainCam) mainCam = MainCamera.Find();
        if (mainCam) target = mainCam.Object;
    }

    protected override void OnLateUpdate()
    {
        if (headJoint) TurnHead(headJoint);
        for (var i = 0; i < eyeLastRot.Length; i++)
            if (eyeBalls[i] is { } eye && eye) eyeAnimPose[i] = eye.Rotation;
        for (var i = 0; i < eyeLastRot.Length; i++)
            if (eyeBalls[i] is { } eye && eye) TurnEye(eye, i);
    }

    void TurnHead(SceneObject head)
    {
        var animated = head.Rotation;
        var wanted = Blend(animated, target ? LookFrom(head) : animated, headInfluence);
        var reached = RotateTowards(headLastRot, wanted, headSpeed / headInfluence * Time.Delta);
        if (target) reached = Limit(reached, headLimit, headStart * animated);
        head.Rotation = Blend(animated, reached, weight);
        headLastRot = reached;
    }

    void TurnEye(SceneObject eye, int i)
    {
        var wanted = target ? LookFrom(eye) * eyeStart[i] : eyeAnimPose[i];
        var reached = RotateTowards(eyeLastRot[i], wanted, eyeSpeed * Time.Delta);
        if (target)
            reached = Limit(
                reached, headLimit * headInfluence + eyeLimit, eyeStart[i] * (headJoint ? headJoint.Rotation : Object.Rotation));
        eye.Rotation = Blend(eyeAnimPose[i], reached, weight);
        eyeLastRot[i] = reached;
    }

    Quaternion LookFrom(SceneObject joint) => Angles.Look(target!.Position - joint.Position, Vector3.UnitY);

    static Quaternion Blend(Quaternion a, Quaternion b, float t) => Quaternion.Lerp(a, b, Math.Clamp(t, 0, 1));

    /// <param name="step">The maximum rotation, in degrees.</param>
    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float step)
    {
        var likeness = Math.Min(Math.Abs(Quaternion.Dot(from, to)), 1);
        if (likeness > SameRotation) return to;
        var angle = 2 * MathF.Acos(likeness) * 180 / MathF.PI;
        return Quaternion.Slerp(from, to, Math.Min(1, step / angle));
    }

    static Quaternion Limit(Quaternion rotation, Vector3 limits, Quaternion origin)
    {
        var angles = Angles.FromRotation(rotation * Quaternion.Inverse(origin));
        return Angles.ToRotation(new(
            LimitCheck(angles.X, limits.X), LimitCheck(angles.Y, limits.Y), LimitCheck(angles.Z, limits.Z))) * origin;
    }

    /// <summary>Limits an angle to the range from -limit to limit. The angle and the result are from 0 to 360 degrees.</summary>
    public static float LimitCheck(float angle, float limit) =>
        angle > 180 ? Math.Max(angle, 360 - limit) : Math.Min(angle, limit);
}
