using Quillon.Hosting.Objects;

namespace Quillon.UI.Scenery;

/// <summary>Lets a mesh follow another skeleton, whose bones have the same names: clothes go with whoever wears them.</summary>
public static class SkinnedMeshCombiner
{
    /// <summary>Each of its shapes gets up to a hundredth, by chance.</summary>
    public static void Combine(SkinnedMeshRenderer skr, SceneObject rootBoneTransform)
    {
        skr.RootBone = rootBoneTransform;
        SceneObject[] known = [rootBoneTransform, .. rootBoneTransform.GetChildren().Where(static bone => bone.ActiveInHierarchy)];
        var bones = skr.Bones.Select(old => old ? known.Find(bone => bone.Name == old.Name) : null).ToArray();
        foreach (var (index, shape) in (skr.SharedMesh is { Skin: { } skin } ? skin.BlendShapes : []).Index())
        {
            EngineLog.Info("Importing BlendShape: " + shape.Name);
            skr.SetBlendShapeWeight(index, Random.Shared.NextSingle());
        }
        skr.Bones = bones;
    }
}
