using System.Numerics;
using Vantor.Templates;

namespace Quillon.Hosting.Contexts;

/// <summary>Creates copies and components that are injected before their OnCreated.</summary>
public static class DiVantorExtensions
{
    public static SceneObject? Instantiate(this DiInjector diInjector, Template? template, SceneObject? parent = null) =>
        template ? template.Instantiate(parent, copy => diInjector.Inject(copy)) : null;

    public static SceneObject? Instantiate(
        this DiInjector diInjector, SceneObject? original, SceneObject? parent = null, bool keepWorldPlacement = false) =>
        original ? original.Instantiate(parent, keepWorldPlacement, copy => diInjector.Inject(copy)) : null;

    public static SceneObject? Instantiate(
        this DiInjector diInjector, Template? template, Vector3 position, Quaternion rotation, SceneObject? parent = null) =>
        diInjector.Instantiate(template ? template.Original : null, position, rotation, parent);

    /// <summary>Creates a copy at a position in the world, independent of its parent's position.</summary>
    public static SceneObject? Instantiate(
        this DiInjector diInjector, SceneObject? original, Vector3 position, Quaternion rotation, SceneObject? parent = null) =>
        original ? original.Instantiate(parent, keepWorldPlacement: true, copy =>
        {
            copy.Position = position;
            copy.Rotation = rotation;
            diInjector.Inject(copy);
        }) : null;

    public static T? Instantiate<T>(
        this DiInjector diInjector, T? original, Vector3 position, Quaternion rotation, SceneObject? parent = null) where T : Component =>
        original ? FindCopy(original, diInjector.Instantiate(original.Object, position, rotation, parent)!) : null;

    /// <summary>Copies the component's whole object, and returns the component's copy.</summary>
    public static T? Instantiate<T>(this DiInjector diInjector, T? original, SceneObject? parent = null, bool keepWorldPlacement = false)
        where T : Component =>
        original ? FindCopy(original, diInjector.Instantiate(original.Object, parent, keepWorldPlacement)!) : null;

    /// <summary>Finds the copy of a component. Both are the nth component of their class on their object.</summary>
    static T? FindCopy<T>(T original, SceneObject copy) where T : Component
    {
        bool IsOfItsClass(Component component) => component.GetType() == original.GetType();
        var index = original.Object.Components.TakeWhile(component => component != original).Count(IsOfItsClass);
        return (T?)copy.Components.Where(IsOfItsClass).ElementAtOrDefault(index);
    }

    /// <summary>Injects every component of an object and of its descendants.</summary>
    public static void InjectObject(this DiInjector diInjector, EngineObject obj) =>
        diInjector.Inject(obj is Component component ? component.Object : obj);

    public static DiBindingChain<T> AsNewComponentOf<T>(this DiBindingChain<T> chain, SceneObject sceneObject)
        where T : Component, new() =>
        chain.From((_, _, made) => DiVantorContainer.AddComponent(sceneObject, typeof(T), made), needsInjecting: true);

    /// <summary>Creates the component on a new object below the context's own object.</summary>
    public static DiBindingChain<T> AsNewChildSceneObject<T>(this DiBindingChain<T> chain, string? name = null)
        where T : Component, new() =>
        chain.From((container, _, made) =>
        {
            SceneObject child = new(name ?? typeof(T).Name);
            child.SetParent(container.GetVantorContainer().Context.Object, keepWorldPlacement: false);
            return DiVantorContainer.AddComponent(child, typeof(T), made);
        }, needsInjecting: true);

    public static DiVantorContainer GetVantorContainer(this DiContainer container) =>
        container as DiVantorContainer
        ?? throw new ArgumentException($"{container} is not type of {typeof(DiVantorContainer).FullName}", nameof(container));
}
