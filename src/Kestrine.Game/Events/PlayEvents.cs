namespace Kestrine.Game.Events;

public readonly record struct VisualIntensityChange_Event(int IntensityLevel, bool Instant);
public readonly record struct StreakIndexChangedEvent(int StreakIndex);
public readonly record struct MusicStarted(SongTemplate SongTemplate);
public readonly record struct ManualCalibrationToggleSongEvent(bool Start);
public readonly record struct ManualCalibrationRestartSongEvent;
public readonly record struct ManualCalibrationToggleDebugEvent;
public readonly record struct ManualCalibrationSetCalibrationEvent(float SpeakerCalibration, float BluetoothCalibration);
public readonly record struct ManualCalibrationNextStepEvent;
public readonly record struct AddCashResultAmount(int AmountToAdd, bool Tween);
