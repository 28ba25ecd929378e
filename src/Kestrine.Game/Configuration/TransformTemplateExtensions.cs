namespace Kestrine.Game.Configuration;

/// <summary>Keeps an object's place in the world in a record, and puts objects there.</summary>
public static class TransformTemplateExtensions
{
    public static TransformTemplate Create(SceneObject transform) =>
        new() { Position = transform.Position.ToVec3(), Rotation = transform.Rotation.ToQuat() };

    public static void Apply(this TransformTemplate template, SceneObject transform) =>
        (transform.Position, transform.Rotation) = (template.Position.ToVector3(), template.Rotation.ToQuaternion());
}
