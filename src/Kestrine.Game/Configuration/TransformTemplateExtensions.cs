/*
 * Converts between the engine's vectors and quaternions and the record's own types, so that
 * callers handle only engine types. Create reads an object into a new record, and Apply writes a
 * record back to an object.
 */
namespace Kestrine.Game.Configuration;

/// <summary>Stores an object's position and rotation in a record, and applies them to objects.</summary>
public static class TransformTemplateExtensions
{
    public static TransformTemplate Create(SceneObject transform) =>
        new() { Position = transform.Position.ToVec3(), Rotation = transform.Rotation.ToQuat() };

    /// <summary>
    /// Only position and rotation are written, so the object's scale stays as it is.
    /// </summary>
    public static void Apply(this TransformTemplate template, SceneObject transform)
    {
        transform.Position = template.GetPosition();
        transform.Rotation = template.GetRotation();
    }

    public static Vector3 GetPosition(this TransformTemplate template) => template.Position.ToVector3();
    public static Quaternion GetRotation(this TransformTemplate template) => template.Rotation.ToQuaternion();
    public static void SetPosition(this TransformTemplate template, Vector3 position) => template.Position = position.ToVec3();
    public static void SetRotation(this TransformTemplate template, Quaternion rotation) => template.Rotation = rotation.ToQuat();
}
