/*
 * Provides plain vectors, a rotation and a transform made of both, as serialisable data without
 * any arithmetic.
 */
namespace Kestrine.Model.Common;

[Record]
public partial class Vec2 : TesselItem
{
    [F(1)] public float x;
    [F(2)] public float y;
}

[Record]
public partial class Vec3 : TesselItem
{
    [F(1)] public float x;
    [F(2)] public float y;
    [F(3)] public float z;
}

[Record]
public partial class Quat : TesselItem
{
    [F(1)] public float x;
    [F(2)] public float y;
    [F(3)] public float z;
    /// <summary>
    /// Starts at 1 so that a new Quat is the identity rotation (0, 0, 0, 1); four zeros would not
    /// be a rotation.
    /// </summary>
    [F(4)] public float w = 1;
}

[Record]
public partial class TransformTemplate : TesselItem
{
    [F(1, Created)] public Vec3 Position;
    [F(2, Created)] public Quat Rotation;
}

[Record]
public partial class PositionAndCount : TesselItem
{
    [F(1)] public int position;
    [F(2)] public int count;
}
