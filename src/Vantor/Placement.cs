namespace Vantor;

/// <summary>
/// Implemented by a component that decides where its object stands: <see cref="UI.UIRect"/>, whose place follows from anchors.
/// <para>
/// Adding such a component makes it the object's <see cref="SceneObject.Placement"/>. From then on the object's LocalPosition reads and
/// writes this one's, and the world matrix is built from it. The component calls <see cref="SceneObject.MarkMoved"/> on its object whenever
/// its answer changes (also when the parent's size did), and <see cref="SceneObject.TellRectChanged"/> when the size changed.
/// </para>
/// </summary>
interface IPlacement
{
    Vector3 LocalPosition { get; set; }
    /// <summary>The object or one above it has another parent now. Comes to inactive objects too.</summary>
    void ParentChanged();
    /// <summary>The object's position, rotation or scale relative to its parent has changed.</summary>
    void Moved();
}
