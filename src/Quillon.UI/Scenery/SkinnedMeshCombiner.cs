using Quillon.Hosting.Objects;

namespace Quillon.UI.Scenery;

/// <summary>Makes a mesh follow another skeleton whose bones have the same names: clothes on a character, for example.</summary>
public static class SkinnedMeshCombiner
{
    /// <summary>Attaches the mesh to the skeleton. Each of the mesh's blend shapes gets a random weight of up to 1 %.</summary>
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
