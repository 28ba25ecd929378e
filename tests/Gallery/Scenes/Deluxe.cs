using Kestrine.Screens.Home;

namespace Gallery.Scenes;

/// <summary>How a deluxe song comes into its box.</summary>
public sealed class DeluxeScene : GalleryScene
{
    public override float Duration => 5.4f;

    public override void Build() => new PlayerInterface().AddDialog<DeluxeUnlockedStandaloneDialog>("screens/home/deluxe_explained_dialog").Enter();
}
