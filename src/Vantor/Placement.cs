namespace Vantor;

/// <summary>
/// Implemented by a component that determines its object's position, like <see cref="UI.UIRect"/>, which calculates it from anchors.
/// <para>
/// Adding such a component makes it the object's <see cref="SceneObject.Placement"/>. From then on, the object's LocalPosition gets and
/// sets that of the component, and the world matrix is built from it. The component calls <see cref="SceneObject.MarkMoved"/> on its object
/// whenever its position changes, even if only because the parent's size has changed. It calls <see cref="SceneObject.TellRectChanged"/>
/// when its own size has changed.
/// </para>
/// </summary>
interface IPlacement
{
    Vector3 LocalPosition { get; set; }
    /// <summary>Called when the object or one of its ancestors has got another parent, even while the object is inactive.</summary>
    void ParentChanged();
    /// <summary>Called when the object's position, rotation or scale relative to its parent has changed.</summary>
    void Moved();
}
