/*
 * Shows league rows over the home screen, each with another banner on a mock player. Build makes
 * one page of empty rows from a template string, and Show fills the same rows twice: at once with
 * the first banners, and at 1.5 seconds with the next ones.
 */
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Screens.Home;

namespace Gallery.Scenes;

/// <summary>A row of the league's table with each banner: first the banners that can be won, then the golden ones.</summary>
public sealed class LeagueBanners : Home
{
    const int Rows = 12;

    DiContainer session = null!;

    public override float Duration => 3;

    protected override void Prepare(DiContainer session) => this.session = session;

    public override void Build()
    {
        base.Build();
        // Rows are 152 units apart below a margin of 40, so row 11 starts at 40 + 11 * 152 = 1712.
        var rows = string.Concat(Enumerable.Range(0, Rows).Select(static i =>
            $"""<Use template="screens/leagues/row" name="Row{i}" at="top" inset="0 {40 + i * 152}"/>"""));
        var page = session.Resolve<VantorFactory>()!.InstantiateFromPrefab(
            Template.Parse("gallery/banners", $"""<Template id="gallery/banners" at="fill"><Image color="#1C1040"/>{rows}</Template>""").Original,
            session.Resolve<GameCanvas>()!.TopLayer.Object)!;
        Show(page, 0);
        At(1.5f, () => Show(page, Rows));
    }

    /// <summary>
    /// Reads banners from first to first + 11, so the two calls need at least 24 in the config.
    /// </summary>
    void Show(SceneObject page, int first)
    {
        var players = session.Resolve<SocialPlayers>()!;
        var banners = session.Resolve<LiveOpsCallingCardsConfig>()!.CallingCards;
        var rows = page.GetAllInChildren<LeagueLeaderboardElement>().ToArray();
        for (var i = 0; i < Rows; i++)
        {
            // Ids continue from "banner 12" in the second call, so its players are distinct from
            // those of the first.
            var player = players.CreateMockPlayer("banner " + (first + i));
            player.visuals!.callingCard!.template = banners[first + i];
            rows[i].Config = new()
            {
                Data = new() { Loaded = true, Position = i + 1, Score = 446_658, Player = players.UpdateOrCreatePlayer(player) },
                ShowScore = true, IsUser = i == 5,
            };
        }
    }
}
