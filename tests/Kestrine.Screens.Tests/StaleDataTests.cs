using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Tests;

/// <summary>Data left by an earlier version of the game, and rows that were used for another song.</summary>
public sealed class StaleDataTests : MenusTest
{
    static Quillon.Serialisation.TesselRoot Root => Config.GameConfig.Root;

    /// <summary>Rewards that home has skipped count as seen, so home doesn't try to show them again.</summary>
    [Theory]
    [InlineData("box")]
    [InlineData("no songs to choose from")]
    [InlineData("no card")]
    [InlineData("song")]
    [InlineData("box for wishes")]
    [InlineData("new name")]
    public void Home_skips_rewards_that_no_longer_exist_or_that_the_player_declines(string what)
    {
        var box = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "song");
        var song = new SongAddedTransactionStep(Session<UserBeatmaps>().Songs[0].template!);
        song.StepTO!.song = null;
        var transaction = Session<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
        transaction.AddStep(what switch
        {
            "box" => new GachaBoxTransactionStep(new(Root)),
            "no songs to choose from" =>
                new GachaBoxTransactionStep(new(Root) { box = box, beatmapSelection = new(Root) { beatmapsAreOptions = true } }),
            "no card" =>
                new GachaBoxTransactionStep(new(Root) { box = box, cardSelection = new(Root) { cardOptions = [new(Root) { count = 3 }] } }),
            "box for wishes" => new LikeSongsToOpenWishlistTransactionStep(new(Root)),
            "new name" => new PlayerNameChangeTransactionStep(Root, 1),
            _ => song,
        });
        transaction.Complete();
        Assert.Single(Session<UserTransactions>().GetAllUnseenSteps());
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Assert.False(IsHome());
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
        Assert.Empty(Session<UserTransactions>().GetAllUnseenSteps());
    }

    /// <summary>Lists reuse their rows for other songs.</summary>
    [Fact]
    public void A_reused_row_shows_nothing_of_its_previous_song()
    {
        foreach (var (song, score) in Session<UserBeatmaps>().Songs.Take(2).Zip([1.0, 0.5]).ToList()) PlayToEnd(song.template!, score);
        var songs = Config.SongConfig.Beatmaps;
        var used = CreateRow();
        foreach (var song in songs) Look(used, song);
        foreach (var song in songs)
        {
            var row = CreateRow();
            Assert.Equal(Look(row, song), Look(used, song));
            row.Object.Destroy();
        }

        SongListSongElement CreateRow() => Menus<VantorFactory>().InstantiateFromPrefab<SongListSongElement>(
            Assets.Load<Template>("screens/collection/song_row")!.Original, Session<GameCanvas>().DialogLayer.Object)!;

        static string Look(SongListSongElement row, BeatmapTemplate song)
        {
            row.Setup(song, static (_, _) => { }, static _ => { }, static _ => { }, static _ => null);
            Engine.Frame();
            Until(static () => !Background.IsBusy);
            Frames(10);
            return string.Join('\n', row.Object.GetAllInChildren<Component>(true).Where(static part => part.Object.ActiveInHierarchy)
                .Select(static part => part switch
            {
                TamberText text => $"{text.Name} {text.Text} {text.Color}",
                Image image => $"{image.Name} {(image.Sprite is { } sprite ? sprite.Name : null)} {image.Color}",
                Graphic graphic => $"{graphic.Name} {graphic.Color}",
                _ => part.Name,
            }));
        }
    }
}
