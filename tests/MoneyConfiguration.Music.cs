/*
 * Supplies three steps that Apply runs in turn: the game's settings, then the music catalogue,
 * then the songs. Each step sees other databases as shipped, so AddRecordings and NameRecordings
 * don't see each other's changes. They agree only because both pick the songs at even positions
 * and use the song's id as the recording's id: a change to one must be repeated in the other.
 */
namespace Kestrine.Tests;

// Configures a music service that offers every second song, in two countries.
public static partial class MoneyConfiguration
{
    static readonly string[] countries = ["gb", "us"];

    static void AddMusic(GameConfig game)
    {
        game.Config.MusicKitEnabled = [new(game.Root)];
        game.AppleMusicSettings.NumberOfSongRewards = 2;
        game.AppleMusicSettings.MaxTimeForPlaylistRewardScan = TimeSpan.FromMinutes(1);
        game.AppleMusicSettings.AdditionalRewards =
        [
            new CurrencyRewardTemplate(game.Root) { Currency = game.Currencies.First(static one => one.idLabel == "coins"), Amount = 100 },
        ];
    }

    static void AddRecordings(MusicKitConfig catalogue)
    {
        var root = catalogue.Root;
        // Ids start at 1, so gb is 1 and us is 2.
        catalogue.Storefronts = [.. countries.Select((name, i) => new StorefrontTemplate(root) { id = (uint)i + 1, idLabel = name })];
        // Song 42 gets the id 1000042 in gb and 2000042 in us.
        catalogue.SongData =
        [
            .. root.GetDb<SongConfig>()!.Songs.Where(static (_, i) => i % 2 == 0).Select(song => new SongDataTemplate(root)
            {
                id = song.id, storefrontData =
                [
                    .. catalogue.Storefronts.Select(country => new StorefrontSongDataTemplate(root)
                    {
                        musicKitSongId = $"{country.id}{song.id:000000}", storefronts = [country],
                    }),
                ],
            }),
        ];
    }

    /// <summary>Gives each song its recording's international number, by which the music service finds it.</summary>
    static void NameRecordings(SongConfig config)
    {
        foreach (var (i, song) in config.Songs.Index())
        {
            song.ISRC = $"KESTR{song.id:0000000}";
            if (i % 2 == 0) song.MusicKitData = new(config.Root) { id = song.id };
        }
    }
}
