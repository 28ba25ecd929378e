using PlayerYear;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>The saves of a player who has had the game for some weeks, one from each evening.</summary>
static class EveningSaves
{
    const int Days = 21;

    static readonly Lazy<(DateTime Now, byte[] Save)[]> evenings = new(Live);

    public static (DateTime Now, byte[] Save) GetEvening(int seed) => evenings.Value[seed % Days];

    static (DateTime, byte[])[] Live()
    {
        Device.Prepare();
        try
        {
            Player player = new(PlayStyle.All[2], seed: 1);
            // A Monday, like the first day of every season.
            player.Device.Now = new(2026, 11, 30, 0, 0, 0, DateTimeKind.Utc);
            return [.. Enumerable.Range(0, Days).Select(day =>
            {
                player.Device.Now = player.Device.Now.Date.AddDays(1);
                player.Play(1);
                if (day == 0) player.KnowLessons();
                return (player.Device.Now, player.Device.Profile.ToBytes());
            })];
        }
        finally
        {
            Engine.Shutdown();
            Quillon.Base.Logging.Logger.Destroy();
        }
    }
}
