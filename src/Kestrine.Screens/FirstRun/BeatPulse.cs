using Kestrine.Game.Sound;

namespace Kestrine.Screens.FirstRun;

static class BeatPulse
{
    /// <summary>Plays a motion on every beat while the screen is open.</summary>
    public static void PlayOnBeat(this MusicPlayer musicPlayer, UIScreen screen, FlowMotion? motion)
    {
        if (!motion) return;
        musicPlayer.ListenForBeat(Pulse);
        screen.Object.Destroyed += _ => musicPlayer.StopListeningForBeat(Pulse);

        void Pulse()
        {
            if (screen.State == ScreenState.Active) motion.PlayFromStart();
        }
    }
}
