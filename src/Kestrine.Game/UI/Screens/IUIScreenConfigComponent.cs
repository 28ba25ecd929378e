using Quillon.UI;

namespace Kestrine.Game.UI.Screens;

/// <summary>A component that adapts to the shape of the screen.</summary>
public interface IUIScreenConfigComponent
{
    void ApplyScreenConfig(QLUIScreenConfig? config);
}
