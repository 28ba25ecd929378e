namespace Quillon.Hosting.Objects;

/// <summary>A component at the root of a pooled object that hears when the object leaves its pool and goes back.</summary>
public interface IPoolableGameObject
{
    SceneObject gameObject { get; }
    void OnPoolAwake();
    void OnPoolSleep();
}
