namespace Kestrine.Play.Flow;

/// <summary>A device's motor. Desktops have none.</summary>
public interface IVibrator
{
    /// <summary>Whether one pulse can be stronger than another.</summary>
    bool HasAmplitudeControl => false;
    /// <param name="amplitude">1 to 255.</param>
    void CreateOneShot(int milliseconds, int amplitude);
    void Stop();
}
