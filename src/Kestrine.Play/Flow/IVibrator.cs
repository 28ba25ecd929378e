namespace Kestrine.Play.Flow;

/// <summary>A device's vibration motor. Desktops have none.</summary>
public interface IVibrator
{
    /// <summary>Whether the strength of a pulse can be chosen.</summary>
    bool HasAmplitudeControl => false;
    /// <param name="amplitude">1 to 255.</param>
    void CreateOneShot(int milliseconds, int amplitude);
    void Stop();
}
