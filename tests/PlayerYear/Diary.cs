namespace PlayerYear;

/// <summary>What a player has at one point in time.</summary>
/// <param name="Charts">The number of charts. A song has one for each difficulty.</param>
/// <param name="SeasonLevel">The level in the season. A new season begins every four weeks.</param>
/// <param name="Cosmetics">Track skins, banners, pictures and emojis.</param>
/// <param name="Boxes">The number of boxes that were opened.</param>
/// <param name="BoxesWon">The number of boxes that were opened or still wait in their slots.</param>
/// <param name="Place">The place in the league.</param>
public readonly record struct Belongings(
    int Songs, int Charts, int Stars, string Venue, int Coins, int Gems, int SeasonLevel, int Cosmetics, int Boxes, int BoxesWon,
    int Place)
{
    /// <summary>Whether the player has won something new since <paramref name="before"/>. Stars, coins and gems don't count.</summary>
    public bool IsMoreThan(Belongings before) =>
        Charts > before.Charts || Venue != before.Venue || BoxesWon > before.BoxesWon || SeasonLevel > before.SeasonLevel
            || Cosmetics > before.Cosmetics;
}

/// <summary>Records a player's simulated year, week by week.</summary>
public sealed class Diary
{
    public readonly record struct Week(int Number, int Plays, int Visits, Belongings Had, ToWin Ahead);

    /// <summary>An offer of the shop, with its price and its worth to the player, both in gems.</summary>
    public readonly record struct Offer(int Week, string Name, double Price, double Worth);

    int visits;
    DateTime firstDay;

    public List<Week> Weeks { get; } = [];
    /// <summary>The visits among the first ten that brought nothing new.</summary>
    public List<string> DullFirstVisits { get; } = [];
    /// <summary>The week in which each song was won, and the number of plays until then.</summary>
    public List<(int Week, int Plays)> Songs { get; } = [];
    /// <summary>Offers that weren't worth their price. Each is listed once, for the week in which it was worth least.</summary>
    public List<Offer> BadOffers { get; } = [];
    public int Offers { get; private set; }
    public int Visits { get; private set; }
    public int Plays { get; set; }
    public int Boxes { get; set; }
    /// <summary>The number of card boxes that contained only currencies, although there were songs left to win.</summary>
    public int BoxesWithoutCards { get; set; }
    public int Seasons { get; set; }
    public int Showdowns { get; set; }
    public int GemsSpent { get; set; }
    /// <summary>The number of times that each shop offer was taken. Gifts are included.</summary>
    public Dictionary<string, int> Taken { get; } = [];

    internal void EndVisit(Belongings before, Belongings after)
    {
        Visits++;
        visits++;
        if (Visits <= 10 && !after.IsMoreThan(before)) DullFirstVisits.Add($"{Visits}: {after}");
    }

    internal void NoteSongs(int songs, DateTime now)
    {
        if (Songs.Count == 0) firstDay = now.Date;
        while (Songs.Count < songs) Songs.Add((GetWeek(now), Plays));
    }

    int GetWeek(DateTime now) => (now.Date - firstDay).Days / 7 + 1;

    internal void NoteTaken(string name) => Taken[name] = Taken.GetValueOrDefault(name) + 1;

    internal void NoteOffer(string name, double price, double worth, DateTime now)
    {
        Offers++;
        if (worth >= price) return;
        var known = BadOffers.FindIndex(offer => offer.Name == name);
        if (known >= 0 && BadOffers[known].Worth / BadOffers[known].Price <= worth / price) return;
        if (known >= 0) BadOffers.RemoveAt(known);
        BadOffers.Add(new(GetWeek(now), name, price, worth));
    }

    internal void EndDay(int day, Player player)
    {
        if (day % 7 != 6) return;
        Weeks.Add(new(day / 7 + 1, Plays - Weeks.Sum(week => week.Plays), visits, player.Count(), player.LookAhead()));
        visits = 0;
    }
}
