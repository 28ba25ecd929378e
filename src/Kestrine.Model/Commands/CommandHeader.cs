/*
 * Extends the header of a command with the player's currencies, random seeds and song totals, so
 * that more than the save count can be compared.
 */
namespace Kestrine.Model.Commands;

[Kind(4)]
public partial class MorvicGameCmdHeader : MorvicCmdHeader
{
    [F(1)] public int hardCurrency;
    [F(2)] public int softCurrency;
    [F(6, ZigZag)] public long randomSeeds;
    [F(7)] public int numSongs;
    [F(8)] public partial BeatmapTemplate? lastUnlockedSong { get; set; }
    [F(9)] public double totalSongScore;
    [F(11)] public int saveCount_deprecated;
}
