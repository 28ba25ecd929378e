using Quillon.UI;

namespace Kestrine.Game.UI.Screens;

/// <summary>Follows the shape of the screen.</summary>
public interface IUIScreenConfigComponent
{
    void ApplyScreenConfig(QLUIScreenConfig? config);
}
