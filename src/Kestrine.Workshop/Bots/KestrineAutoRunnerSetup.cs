/*
 * Holds the goal and options that KestrineAutoRunner consults during its run, and converts them to
 * and from a flat binary record. The record carries neither names nor a version, so Serialize and
 * Deserialize must agree on the order and type of every value.
 */
namespace Kestrine.Workshop.Bots;

/// <summary>
/// Written as numbers, so reordering the members changes what existing records mean.
/// </summary>
public enum KestrineAutoRunnerTargetType { TotalMedals, AllChestSlotsFull, SpecificChestInSlot }

public enum KestrineAutoRunnerDestination { Homescreen, ResultsScreen }

/// <summary>The goal of a <see cref="KestrineAutoRunner"/>, and how to reach it.</summary>
public sealed class KestrineAutoRunnerSetup
{
    public bool CreateNewProfile { get; set; }
    /// <summary>
    /// If empty, the bot enters "AutoRunner". Null would make the writer throw.
    /// </summary>
    public string ProfileName { get; set; } = "";
    /// <summary>The speed of the menus. Songs are always played at normal speed.</summary>
    public float SpeedMultiplier { get; set; } = 1;
    public KestrineAutoRunnerTargetType TargetType { get; set; }
    public int TargetTotalStars { get; set; }
    /// <summary>The id of a box's template.</summary>
    public uint SpecificChestId { get; set; }
    /// <summary>
    /// Ignored for AllChestSlotsFull, since opening boxes would empty the slots being filled.
    /// </summary>
    public bool AutomaticallyOpenChests { get; set; } = true;
    public bool SkipRhythmGameplay { get; set; }
    /// <summary>
    /// ResultsScreen costs one more song after the goal is met.
    /// </summary>
    public KestrineAutoRunnerDestination EndDestination { get; set; }

    /// <summary>Writes the setup, or the information that there is none.</summary>
    public static void Serialize(KestrineAutoRunnerSetup? setup, BinaryWriter writer)
    {
        // A null setup takes up just this one false byte.
        writer.Write(setup != null);
        if (setup == null) return;
        writer.Write(setup.CreateNewProfile);
        writer.Write(setup.ProfileName);
        writer.Write(setup.SpeedMultiplier);
        writer.Write((int)setup.TargetType);
        writer.Write(setup.TargetTotalStars);
        writer.Write(setup.SpecificChestId);
        writer.Write(setup.AutomaticallyOpenChests);
        writer.Write(setup.SkipRhythmGameplay);
        writer.Write((int)setup.EndDestination);
    }

    /// <summary>
    /// Initializers run from top to bottom, so their order here is the order of reading.
    /// </summary>
    public static KestrineAutoRunnerSetup? Deserialize(BinaryReader reader) => !reader.ReadBoolean() ? null : new()
    {
        CreateNewProfile = reader.ReadBoolean(),
        ProfileName = reader.ReadString(),
        SpeedMultiplier = reader.ReadSingle(),
        TargetType = (KestrineAutoRunnerTargetType)reader.ReadInt32(),
        TargetTotalStars = reader.ReadInt32(),
        SpecificChestId = reader.ReadUInt32(),
        AutomaticallyOpenChests = reader.ReadBoolean(),
        SkipRhythmGameplay = reader.ReadBoolean(),
        EndDestination = (KestrineAutoRunnerDestination)reader.ReadInt32(),
    };
}
