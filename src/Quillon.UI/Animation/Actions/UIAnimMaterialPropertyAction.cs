namespace Quillon.UI.Animation.Actions;

/// <summary>Animates values of the target's material, which are chosen by their names in the shader.</summary>
public sealed class UIAnimMaterialPropertyAction : UIAnimMotionAction
{
    const string MateriaPropertyTag = "MatProp.";

    /// <summary>Whether the target gets its own copy of the material. Otherwise, everything that shares the material changes.</summary>
    [Authored] public bool CreateInstance = true;
    [Authored] public List<MaterialPropertyEntry> Properties = [];

    Material? material;
    MaterialPropertyEntry[] animated = [];
    float progress;

    public override void Cache(ObjectActionMap resetMap)
    {
        if (Step.Target == null) return;
        material = PropertyHelperFactory.Create(Step.Target).GetMaterial(CreateInstance);
        if (material == null) return;
        animated = [.. Properties.Where(entry => entry.Type != MaterialPropertyEntry.PropertyType.None)];
        // FromCurrent isn't supported here, and is treated as InFrom.
        if (Direction == StepDirections.FromCurrent) Direction = StepDirections.InFrom;
        foreach (var entry in animated)
        {
            entry.Read(material, isIn: Direction == StepDirections.InFrom);
            Register(resetMap, MateriaPropertyTag + entry.PropertyName, () => entry.Write(material, entry.Original));
        }
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (material == null) return;
        // The target may have been destroyed while its shared material still exists.
        EngineObject owner = Step.Target != null ? Step.Target : material;
        foreach (var entry in animated)
            Register(preparationMap, MateriaPropertyTag + entry.PropertyName, () => entry.Write(material, entry.Start), owner);
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (material == null) return;
        var tween = Tweens.To(() => progress, PerformMaterialProperties, 1, Step.Duration);
        tween.StartValue = 0;
        sequence.Insert(time, SetStepSettings(tween, Ease));
    }

    void PerformMaterialProperties(float value)
    {
        progress = value;
        foreach (var entry in animated) entry.Write(material!, Vector4.Lerp(entry.Start, entry.Target, value));
    }
}
