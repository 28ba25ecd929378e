namespace Quillon.Hosting.Objects;

/// <summary>A component that is notified when its object leaves or enters a pool. It must be on the pooled object's root.</summary>
public interface IPoolableGameObject
{
    SceneObject gameObject { get; }
    void OnPoolAwake();
    void OnPoolSleep();
}
