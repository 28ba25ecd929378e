namespace Quillon.UI.Scenery;

/// <summary>Tints several particle effects with one colour. Each effect has its own strength for the tint.</summary>
public sealed class TintParticle : Component
{
    public sealed class ParticleSystemData
    {
        [Authored] public ParticleSystem? system = null;
        [Authored] public float colourBlendValue = 1;
    }

    [Authored] ParticleSystemData[] ParticleEffects = [];

    public void SetColour(Color colour)
    {
        foreach (var effect in ParticleEffects)
            if (effect.system)
                effect.system.StartColor = Color.Lerp(effect.system.StartColor, colour, Math.Clamp(effect.colourBlendValue, 0, 1));
    }
}
