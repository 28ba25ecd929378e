/*
 * Lists what the game can ask of the sound engine. An AudioEvent wraps one Wwise event, and an
 * AudioTrigger is the layer above, which can combine a parameter, a switch and an AudioEvent.
 * Settings picks the triggers, events and assets for muting, startup and the sound banks.
 */
namespace Kestrine.Model.Audio;

/// <summary>All sounds, switches and parameters of the sound engine that the game uses.</summary>
[Database]
public partial class AudioConfig : TesselDatabase
{
    [Table(1)] public AudioTrigger[] AudioTriggers;
    [Table(2)] public AudioEvent[] AudioEvents;
    [F(100)] public string version;
    [Table(109)] public EQTemplate[] EQEntries;
    [F(1001)] public Settings? Settings;
    [F(1002)] public partial VantorAsset? EventSystem { get; set; }
    [F(1003)] public partial VantorAsset? GameCanvas { get; set; }
}

[Record]
public partial class AudioEvent : TesselItem
{
    [F(1, Always)] public uint id;
    [F(3)] public WwiseEvent? wwiseEvent;
    [F(6, Always)] public string idLabel;
}

[Record]
public partial class AudioTrigger : TesselItem
{
    [F(1, Always)] public uint id;
    /// <summary>
    /// This, the switch and the event are each nullable, so a trigger can do one of these things or
    /// several, and code that fires it has to check each part.
    /// </summary>
    [F(4)] public WwiseRtpc? wwiseRtpc;
    [F(5)] public WwiseSwitch? wwiseSwitch;
    [F(6)] public partial AudioEvent? audioEvent { get; set; }
    [F(7, Always)] public string idLabel;
}

[Record]
public partial class EQTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    /// <summary>
    /// Kept apart from id, so entries can be rearranged without changing the ids.
    /// </summary>
    [F(2, Always)] public int order;
    [F(3)] public WwiseRtpc? rtpc;
    [F(4)] public float amountOfEQ;
    [F(5, Always)] public string idLabel;
}

[Record]
public partial class Settings : TesselItem
{
    /// <summary>
    /// Muting refers straight to an AudioEvent, despite the name, so it cannot set a switch or
    /// parameter as the AudioTrigger fields below can.
    /// </summary>
    [F(10)] public partial AudioEvent? MuteTrigger { get; set; }
    [F(11)] public partial AudioEvent? UnmuteTrigger { get; set; }
    [F(13)] public partial AudioTrigger? CompanyLogoFlowEnterTrigger { get; set; }
    [F(14)] public partial AudioTrigger? CompanyLogoFlowExitTrigger { get; set; }
    [F(15)] public partial VantorAsset[] bootupPreloadAssets { get; set; }
    [F(16), Unread] public partial VantorAsset[] loadscreenPreloadAssets { get; set; }
    /// <summary>
    /// AudioTemplate has a pair with the same names. They are separate references, so a change here
    /// does not reach that pair.
    /// </summary>
    [F(17)] public partial AudioTrigger? BootLogoFlowEnter { get; set; }
    [F(18)] public partial AudioTrigger? BootLogoFlowExit { get; set; }
    [F(19)] public partial VantorAsset? LoadingScreenTitle { get; set; }
    [F(21)] public partial VantorAsset? GameLogoBankAsset { get; set; }
    [F(22)] public partial VantorAsset? PersistentBankAsset { get; set; }
    [F(23), Unread] public partial VantorAsset? InitBankAsset { get; set; }
    [F(24)] public partial VantorAsset? MusicSystemMetaBankAsset { get; set; }
    [F(25), Unread] public partial VantorAsset? PlaceholderSongBankAsset { get; set; }
}
