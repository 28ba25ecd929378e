namespace Quillon.UI.Lists;

/// <summary>Knows what a list shows. The list asks it for the rows in sight only.</summary>
public interface IListFiller
{
    /// <summary>Raised when what the list shows has changed.</summary>
    Action? SigDirty { get; set; }
    void FillBaseItem(int index, IListItem item);
    int GetBaseItemCount();
    IListItem? SpawnBaseItem(int index, SceneObject parent);
    void DespawnBaseItem(IListItem item);
    /// <summary>By how many places the item that was shown at this index moved in the last change.</summary>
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
