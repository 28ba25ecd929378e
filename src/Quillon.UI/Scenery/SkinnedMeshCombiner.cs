using Quillon.Hosting.Objects;

namespace Quillon.UI.Scenery;

/// <summary>Lets a mesh follow another skeleton, whose bones have the same names: such as clothes on a character.</summary>
public static class SkinnedMeshCombiner
{
    /// <summary>Binds the mesh to the skeleton. Each of its blend shapes gets a random weight of up to 1 %.</summary>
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
