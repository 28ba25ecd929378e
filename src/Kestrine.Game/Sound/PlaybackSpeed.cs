/*
 * Holds one changeable number, which is 1 until somebody sets it.
 */
namespace Kestrine.Game.Sound;

public sealed class PlaybackSpeed
{
    public float playbackSpeed = 1;

    public float GetPlaybackSpeed() => playbackSpeed;
}
