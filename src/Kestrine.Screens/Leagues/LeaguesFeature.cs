using Kestrine.Game.Social;
using Kestrine.Screens.Leagues;

[assembly: Feature<LeaguesFeature>]

namespace Kestrine.Screens.Leagues;

/// <summary>How the player stands among their rivals: in all songs together, and in each one.</summary>
public sealed class LeaguesFeature : Feature
{
    public override void BindSession(DiVantorContainer container) => container.BindSocial();
}
