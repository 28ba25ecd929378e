namespace Quillon.Framework.Bindory;

/// <summary>A service that is called once per frame.</summary>
public interface IUpdatableBehaviour
{
    void Update();
}

/// <summary>A service that is called once per frame, after all updates.</summary>
public interface ILateUpdatableBehaviour
{
    void LateUpdate();
}

/// <summary>Calls services in every frame until the context that provides this updater ends.</summary>
public interface IDiUpdater
{
    void AddUpdatable(IUpdatableBehaviour listener);
    void RemoveUpdatable(IUpdatableBehaviour listener);
}

public interface IDiLateUpdater
{
    void AddLateUpdatable(ILateUpdatableBehaviour listener);
    void RemoveLateUpdatable(ILateUpdatableBehaviour listener);
}
