using PlayerYear;
using Quillon.Base.Logging;
using Vantor;
using Vantor.Platforms;

Engine.Start(new HeadlessPlatform());
Logger.Init([]);
var weeks = args.Length > 0 ? int.Parse(args[0]) : 52;
var seeds = args.Length > 1 ? int.Parse(args[1]) : 1;
// Another library, baked elsewhere.
if (args.Length > 2) Assets.ContentFolder = Path.GetFullPath(args[2]);
foreach (var temperament in Temperament.All)
    for (var seed = 1; seed <= seeds; seed++)
    {
        Player player = new(temperament, seed);
        player.Play(weeks * 7);
        Print(temperament, player);
    }

static void Print(Temperament temperament, Player player)
{
    Console.WriteLine($"\n{temperament.Name}: {player.Diary.Visits} visits, {player.Diary.Plays} plays, {player.Device.Commands} commands,"
        + $" the slowest {player.Device.LongestCommand.TotalMilliseconds:F1} ms ({player.Device.LongestCommandName}), save {player.Device.SaveSize / 1024} KB,"
        + $" dull first visits {player.Diary.DullFirstVisits}");
    Console.WriteLine("week plays songs charts stars venue     boxes cards coins  gems");
    foreach (var week in player.Diary.Weeks)
        if (week.Number <= 12 || week.Number % 4 == 0)
            Console.WriteLine($"{week.Number,4} {week.Plays,5} {week.Had.Songs,5} {week.Had.Charts,6} {week.Had.Stars,5} {week.Had.Venue,-9} {week.Had.Boxes,5} {week.Had.Cards,5} {week.Had.Coins,5} {week.Had.Gems,5}");
}
