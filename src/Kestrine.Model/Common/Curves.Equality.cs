/*
 * Gives curves and their keys equality by value, so that equal curves can be recognised, for
 * instance in a cache. A curve compares its wrap modes and then its keys one by one through the
 * key's own Equals. The fields can be changed, so do not alter a key or curve while it is in a
 * hashed collection.
 */
using System.Runtime.CompilerServices;

namespace Kestrine.Model.Common;

public partial class AnimationCurveKeyFrameTO : IEquatable<AnimationCurveKeyFrameTO>
{
    /// <summary>
    /// Compares floats with Equals and not ==, so a NaN matches another NaN and a key always equals
    /// itself.
    /// </summary>
    public bool Equals(AnimationCurveKeyFrameTO? other) =>
        other is not null && value.Equals(other.value) && inTangent.Equals(other.inTangent) && outTangent.Equals(other.outTangent)
        && tangentMode == other.tangentMode && time.Equals(other.time);

    public override bool Equals(object? obj) => Equals(obj as AnimationCurveKeyFrameTO);

    /// <summary>
    /// Multiplying by 397 between steps makes the order count, so swapped tangents usually give
    /// another hash. With tangentMode 1 and the floats 0, the result is 397. Overflow wraps by
    /// intent.
    /// </summary>
    public override int GetHashCode() => unchecked(
        (((value.GetHashCode() * 397 ^ inTangent.GetHashCode()) * 397 ^ outTangent.GetHashCode()) * 397 ^ tangentMode) * 397
        ^ time.GetHashCode());
}

public partial class AnimationCurveTO : IEquatable<AnimationCurveTO>
{
    /// <summary>
    /// A null array becomes an empty span, so null and empty keyFrames count as equal. The order of
    /// the keys matters.
    /// </summary>
    public bool Equals(AnimationCurveTO? other) =>
        other is not null && preWrapMode == other.preWrapMode && postWrapMode == other.postWrapMode
        && keyFrames.AsSpan().SequenceEqual(other.keyFrames);

    public override bool Equals(object? obj) => Equals(obj as AnimationCurveTO);

    /// <summary>Uses only the reference to the array of keys, not its content, so that looking up cached curves is fast.</summary>
    public override int GetHashCode() =>
        unchecked((preWrapMode * 397 ^ postWrapMode) * 397 ^ RuntimeHelpers.GetHashCode(keyFrames));
}
