using System.Globalization;

namespace Kestrine.Screens.Events;

/// <param name="Name">Null for the player.</param>
public sealed record ShowdownRow(int Position, string? Name, VantorAsset? Icon, int Score)
{
    public bool IsUser => Name == null;
}

/// <summary>
/// Who is in a showdown's room, the best first. All chance comes from the time at which the room closes, so the same rivals are there each
/// time that anybody looks, and do the same things.
/// </summary>
public sealed class ShowdownRoom(GameConfig gameConfig, LiveOpsSeasonConfig seasonConfig, LiveOpsProfileIconConfig iconConfig, AnimationCurveWeightsCache curveWeights, KestrineTime time, IMorvicPlayerData playerData)
{
    /// <summary>There are as many first halves of names as second ones. Steps through them must not divide this.</summary>
    const int NameParts = 40;

    public List<ShowdownRow> GetRows(LiveOpsLeaderboardEvent showdown)
    {
        var room = showdown.CreateRoom();
        if (room.bucket is { } bucket)
        {
            ShowdownBotSimulation rivals = new(gameConfig, seasonConfig, curveWeights);
            rivals.Setup(showdown, bucket, null, null);
            rivals.ProgressTill(showdown.LeaderboardEndTime - time.Timestamp, room);
            room.players.AddRange(rivals.AiPlayerEntries);
        }
        ShowdownUtils.SortPlayersList(room, playerData.Clide);
        return [.. room.players.Select(player => CreateRow(player, ShowdownUtils.FindPositionOfClide(room, player.clide), showdown.LeaderboardEndTime))];
    }

    ShowdownRow CreateRow(ShowdownPlayerEntry player, int position, DateTime roomEnd)
    {
        var score = ShowdownUtils.GetTotalScore(player);
        if (!ShowdownBotSimulation.IsBotClide(player.clide)) return new(position, null, null, score);
        var number = int.Parse(player.clide.AsSpan(ShowdownBotSimulation.BOT_CLIDE_PREFIX.Length, player.clide.IndexOf('_') - ShowdownBotSimulation.BOT_CLIDE_PREFIX.Length), CultureInfo.InvariantCulture);
        var random = MorvicRandom.CreateFromDate(roomEnd);
        var (prefix, suffix, icon) = (random.Range(0, NameParts) + number * 7, random.Range(0, NameParts) + number * 11, random.Range(0, NameParts) + number);
        var icons = iconConfig.LiveOpsProfileIcons;
        var picture = icons.Length == 0 ? null : icons[icon % icons.Length].icon?.id;
        return new(position, GetText("namegen-prefix-", prefix) + GetText("namegen-suffix-", suffix), picture == null ? null : new() { id = picture, name = picture }, score);
    }

    static string GetText(string id, int number) => TamberLang.GetTranslator(id + number % NameParts).ToString()!;
}
