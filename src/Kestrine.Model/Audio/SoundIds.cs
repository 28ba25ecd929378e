/*
 * Wraps the identifiers of Wwise in small records that others can embed. Events, parameters and
 * switches go by number, which has to match the sound banks, while a bank goes by name.
 */
namespace Kestrine.Model.Audio;

[Record]
public partial class WwiseEvent : TesselItem
{
    [F(1)] public uint eventId;
}

[Record]
public partial class WwiseRtpc : TesselItem
{
    [F(1)] public uint rtpcId;
    [F(2)] public float rtpcValue;
}

[Record]
public partial class WwiseSwitch : TesselItem
{
    [F(1)] public uint switchId;
    [F(2)] public uint switchState;
}

[Record]
public partial class WwiseBank : TesselItem
{
    [F(1)] public string name;
}

[Record]
public partial class AudioSyncSwitch : TesselItem
{
    [F(1)] public string Name;
    [F(2)] public WwiseSwitch? Switch;
}
