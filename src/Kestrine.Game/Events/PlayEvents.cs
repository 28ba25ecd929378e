namespace Kestrine.Game.Events;

public readonly record struct ManualCalibrationRestartSongEvent;
public readonly record struct ManualCalibrationToggleDebugEvent;
public readonly record struct ManualCalibrationSetCalibrationEvent(float SpeakerCalibration, float BluetoothCalibration);
public readonly record struct ManualCalibrationNextStepEvent;
