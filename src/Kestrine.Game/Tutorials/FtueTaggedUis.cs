namespace Kestrine.Game.Tutorials;

/// <summary>A part of the UI that tutorials can point at.</summary>
public interface IFtueTaggableUi
{
    string FtueTaggableId { get; }
    SceneObject FtueTaggableGameObject { get; }
}

/// <summary>Finds the parts of the UI that carry a tag.</summary>
public sealed class FtueTaggedUis
{
    readonly List<IFtueTaggableUi> taggedUis = [];

    public void Register(IFtueTaggableUi ui) => taggedUis.Add(ui);

    public void Unregister(IFtueTaggableUi ui) => taggedUis.Remove(ui);

    /// <summary>The one registered last, or null.</summary>
    public IFtueTaggableUi? Find(string id) => taggedUis.FindLast(ui => ui.Exists() && ui.FtueTaggableId == id);
}
