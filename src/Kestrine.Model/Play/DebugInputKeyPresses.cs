/*
 * Binds a debug key press to entries that each pick a lane. Of an entry's fields, only the lane
 * index isn't marked Unread.
 */
namespace Kestrine.Model.Play;

[Record]
public partial class DebugInputKeyPressTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3, Repeated)] public DebugInputKeyPressEntry[] entries;
}

[Record]
public partial class DebugInputKeyPressEntry : TesselItem
{
    [F(1, ZigZag)] public int laneIndex;
    [F(2), Unread] public bool pressDown;
    [F(3), Unread] public float atTime;
    [F(4), Unread] public float inputPosAddX;
    [F(5), Unread] public float inputPosAddY;
}
