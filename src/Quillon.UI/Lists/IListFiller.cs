namespace Quillon.UI.Lists;

/// <summary>Provides the rows of a list, which requests only the visible ones.</summary>
public interface IListFiller
{
    /// <summary>Raised when the list's items have changed.</summary>
    Action? SigDirty { get; set; }
    void FillBaseItem(int index, IListItem item);
    int GetBaseItemCount();
    IListItem? SpawnBaseItem(int index, SceneObject parent);
    void DespawnBaseItem(IListItem item);
    /// <summary>Returns by how many places the last change moved the item that was shown at this index.</summary>
    int GetIndexDeltaAfterUpdate(int index);
    bool CanSpawnItem();
}

/// <summary>A row of a list.</summary>
public interface IListItem
{
    int Index { get; set; }
    /// <summary>Called with the id of the player's action on the row.</summary>
    Action<IListItem, int>? SigSelected { get; set; }
    Action<IListItem>? SigDirty { get; set; }
    Action<IListItem>? SigResized { get; set; }
    UIRect RectTransform { get; }
    void Clear();
    void Refresh();
}

public static class FlowListErrors
{
    public static readonly ErrorCode ItemOutOfRange = new(10000, "FlowListScrollItemOutOfRange"),
        GameObjectPoolIsNull = new(10001, "GameObjectPoolIsNull");
}
