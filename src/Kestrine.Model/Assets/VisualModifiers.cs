/*
 * Describes a change of look as a colour or a gradient, both with the tag of their shared base.
 */
namespace Kestrine.Model.Assets;

[Family]
public partial class CmsVisualModifier : TesselItem
{
    [F(3)] public string tag;
}

[Kind(2)]
public partial class CmsGraphicModifier : CmsVisualModifier
{
    [F(1)] public string colour;
}

[Kind(3)]
public partial class CmsGradientModifier : CmsVisualModifier
{
    [F(1)] public GradientTO? gradient;
}
