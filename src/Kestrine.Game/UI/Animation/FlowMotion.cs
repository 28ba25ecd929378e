namespace Kestrine.Game.UI.Animation;

public sealed class FlowMotion : AnimSequencer<AnimSequencerStep>;
