namespace Kestrine.Game.UI.Controls;

/// <summary>A part of the UI that tutorials can point at.</summary>
public interface IFtueTaggableUi
{
    string FtueTaggableId { get; }
    SceneObject FtueTaggableGameObject { get; }
}

/// <summary>Finds UI elements by their tags.</summary>
public sealed class FtueTaggedUis
{
    readonly List<IFtueTaggableUi> elements = [];

    public IReadOnlyList<IFtueTaggableUi> Elements => elements;

    public void Register(IFtueTaggableUi ui) => elements.Add(ui);

    public void Unregister(IFtueTaggableUi ui) => elements.Remove(ui);

    /// <summary>Returns the element with this tag that was registered last, or null.</summary>
    public IFtueTaggableUi? FindLastActiveElementById(string id) => elements.FindLast(ui => ui.Exists() && ui.FtueTaggableId == id);
}

/// <summary>Gives a tag to any part of a screen.</summary>
public sealed class FtueTaggableUiElement : Component, IFtueTaggableUi
{
    [Inject(Optional = true)] readonly FtueTaggedUis? ftueTaggables = null;

    [Authored] string tagId = "";
    [Authored] SceneObject? tagElement = null;

    public string FtueTaggableId => tagId;
    public SceneObject FtueTaggableGameObject => tagElement ? tagElement : Object;

    /// <summary>Changes the tag, for rows that are reused.</summary>
    public void SetElementTag(string id) => tagId = id;

    protected override void OnStarted() => ftueTaggables?.Register(this);
    protected override void OnDestroyed() => ftueTaggables?.Unregister(this);
}
