/*
 * Gathers small records for settings and diagnostics: extension values, debug key presses, file
 * details, a number range, touch statistics and test setup. They are mostly independent of one
 * another; only DebugInputKeyPressTemplate contains another of them, its list of entries.
 */
namespace Kestrine.Model.Common;

[Record]
public partial class ExtensionTemplate : TesselItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// One of four value slots. Nothing in the record says which is in use, so the reader must know
    /// the type that belongs to the id.
    /// </summary>
    [F(2)] public string valueString;
    [F(3)] public long valueInt;
    [F(4)] public float valueFloat;
    [F(5)] public partial VantorAsset? valueVantorAsset { get; set; }
}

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
    /// <summary>
    /// ZigZag encoding keeps small negative numbers short by alternating signs: 0, -1, 1 and -2 are
    /// written as 0, 1, 2 and 3.
    /// </summary>
    [F(1, ZigZag)] public int laneIndex;
    [F(2), Unread] public bool pressDown;
    [F(3), Unread] public float atTime;
    [F(4), Unread] public float inputPosAddX;
    [F(5), Unread] public float inputPosAddY;
}

[Record]
public partial class FileDetails : TesselItem
{
    [F(2)] public string url;
    /// <summary>
    /// A long, so an unsigned 32-bit checksum fits without turning negative.
    /// </summary>
    [F(4)] public long crc;
    [F(5, Always)] public string id;
}

[Record]
public partial class IntMinMax : TesselItem
{
    [F(1)] public int min;
    [F(2)] public int max;
}

[Record]
public partial class TouchBugsAnalyticsData : TesselItem
{
    [F(1)] public int tap_below_misses_count;
    [F(2)] public int tap_below_misses_that_caused_fail_count;
    [F(3)] public int single_tap_would_have_consumed_adjacent_tile_count;
    /// <summary>
    /// The timestamp offsets come as an average and a maximum, since an average alone would hide a
    /// single large outlier.
    /// </summary>
    [F(4)] public double average_touch_start_timestamp_offset;
    [F(5)] public double max_touch_start_timestamp_offset;
    [F(6)] public double average_touch_timestamp_offset;
    [F(7)] public double max_touch_timestamp_offset;
    [F(8)] public double touch_offset_delta_from_perfect;
}

[Record]
public partial class SingleTouchMultiClaimSettings : TesselItem
{
    [F(3)] public float InchesMovedBeforeTriggering;
}

[Record]
public partial class PerformanceTesting : TesselItem
{
    [F(1)] public partial BeatmapTemplate? beatmap { get; set; }
}
