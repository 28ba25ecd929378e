using System.Globalization;
using Kestrine.Game.Commands;
using Kestrine.Game.Configuration;
using Kestrine.Tests;
using PlayerYear;
using Vantor;

var hasPeer = args.Contains("--peer");
args = [.. args.Where(static arg => arg != "--peer")];
// The third argument can name another baked library. It has to be set before anything is read from the usual one.
if (args is [not "--save", _, var library]) Assets.ContentFolder = Path.GetFullPath(library);
Device.Prepare();
if (args is ["--save", var days, var folder, ..])
{
    // The last simulated evening is the day before this date, so that a game started on this date finds that day's events.
    var today = args.Length > 3 ? DateTime.Parse(args[3], CultureInfo.InvariantCulture) : DateTime.UtcNow.Date;
    Player saved = new(PlayStyle.All[1], seed: 1);
    saved.Device.Now = DateTime.SpecifyKind(today.AddDays(-int.Parse(days)), DateTimeKind.Utc);
    saved.Play(int.Parse(days));
    saved.KnowLessons();
    Directory.CreateDirectory(folder);
    File.WriteAllBytes(
        Path.Combine(folder, LocalSaves.GetSavePath(AppConfig.AppStartupType.Default, AppConfig.EndPointName)),
        saved.Device.Profile.ToBytes());
    return;
}
// With "--peer", a test server keeps the players' profiles. After each command, its profile must have the same bytes as the simulation's.
using var peer = hasPeer ? new PeerProcess(moreOptions: "--their-time") : null;
var weeks = args.Length > 0 ? int.Parse(args[0]) : 52;
var seeds = args.Length > 1 ? int.Parse(args[1]) : 1;
foreach (var style in PlayStyle.All)
    for (var seed = 1; seed <= seeds; seed++)
    {
        using var server = peer == null ? null : new Server(peer.Port, $"{style.Name} {seed}");
        Player player = new(style, seed, server);
        player.Play(weeks * 7);
        Print(style, player);
    }

static void Print(PlayStyle style, Player player)
{
    Console.WriteLine(
        $"\n{style.Name}: {player.Diary.Visits} visits, {player.Diary.Plays} plays, {player.Device.Commands.Count} commands,"
        + $" {player.Diary.Showdowns} showdowns, {player.Diary.GemsSpent} gems spent, a save of {player.Device.SaveSize / 1024} KB, fingerprint {player.Device.Fingerprint}");
    foreach (var dull in player.Diary.DullFirstVisits) Console.WriteLine($"Nothing new in visit {dull}");
    var songs = player.Diary.Songs;
    Console.WriteLine(
        $"Song 10 came after {(songs.Count < 10 ? "more than " : "")}{songs[Math.Min(songs.Count, 10) - 1].Plays} plays, the last one, song"
        + $" {songs.Count}, in week {songs[^1].Week}; wanted: new ones still in week {style.WeeksOfSongs}");
    foreach (var (week, name, price, worth) in player.Diary.BadOffers)
        Console.WriteLine($"Not worth its price in week {week}: {name}, {price:0} gems for {worth:0.#}");
    Console.WriteLine("week plays songs charts stars venue     boxes level merch coins  gems place   ahead: road season shop");
    foreach (var (week, plays, _, had, ahead) in player.Diary.Weeks)
        if (week <= 12 || week % 4 == 0)
            Console.WriteLine(
                $"{week,4} {plays,5} {had.Songs,5} {had.Charts,6} {had.Stars,5} {had.Venue,-9} {had.Boxes,5} {had.SeasonLevel,5} {had.Cosmetics,5} {had.Coins,5} {had.Gems,5} {had.Place,5} {ahead.OnRoad,13} {ahead.InSeason,6} {ahead.ForCoins,4}");
}
