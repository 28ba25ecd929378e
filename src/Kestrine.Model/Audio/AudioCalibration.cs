/*
 * Holds audio offsets for speakers and for Bluetooth, next to the settings of the manual
 * calibration. Each CalibrationOffsets joins one offset to a list of name queries.
 */
namespace Kestrine.Model.Audio;

[Record]
public partial class CalibrationModeTemplate : TesselItem
{
    [F(207)] public CalibrationOffsetTemplate? SpeakerCalibration;
    [F(208)] public CalibrationOffsetTemplate? BluetoothCalibration;
    [F(211)] public ManualCalibrationCommonSettings? ManualCalibrationCommonSettings;
    /// <summary>
    /// Starts as true, so only an explicit false turns it off.
    /// </summary>
    [F(212)] public bool keepDefaultCalibrationInUI = true;
}

[Record]
public partial class CalibrationOffsetTemplate : TesselItem
{
    [F(1)] public CalibrationOffsets[] CalibrationOffsets;
    [F(2)] public float AndroidBaseCalibrationOffset;
    [F(3), Unread] public float IOSBaseCalibrationOffset;
}

[Record]
public partial class CalibrationOffsets : TesselItem
{
    [F(2)] public float Offset;
    [F(3, Repeated)] public TextQueryTemplate[] NameQueries;
}
