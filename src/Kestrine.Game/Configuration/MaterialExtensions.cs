namespace Kestrine.Game.Configuration;

public static class MaterialExtensions
{
    /// <summary>Switches a material from one variant of its shader to another.</summary>
    /// <param name="prefixesToRemove">All keywords that contain one of these texts are removed.</param>
    public static void SetKeywords(this Material? material, string[] prefixesToRemove, params string[] keywordsToAdd)
    {
        if (material)
            material.Keywords = [.. material.Keywords.Where(keyword => !prefixesToRemove.Any(keyword.Contains)), .. keywordsToAdd];
    }
}
