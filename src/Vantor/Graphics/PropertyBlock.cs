/*
 * Maps property numbers to a vector, an array of vectors or a texture, in a small array that is
 * searched from the start. Setters go through Slotted, which finds or appends the property's slot,
 * and getters through Find, so that an absent property reads as zero or null. Only the first count
 * slots are in use.
 */
using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>
/// Values of shader properties, which belong to a material, to a renderer or to all shaders. Changing an existing value allocates nothing.
/// </summary>
public class PropertyBlock(int capacity = 0)
{
    struct Slot
    {
        public int Property;
        public Vector4 Value;
        public Vector4[]? Array;
        public Texture? Texture;
    }

    // There are only a few values, so searching the array is faster than a dictionary.
    Slot[] slots = capacity == 0 ? [] : new Slot[capacity];
    int count;

    /// <summary>
    /// A float is stored in X, where GetFloat reads it.
    /// </summary>
    public void Set(int property, float value) => Slotted(property).Value = new(value, 0, 0, 0);
    public void Set(int property, Vector4 value) => Slotted(property).Value = value;
    public void Set(int property, Texture? value) => Slotted(property).Texture = value;

    public void Set(int property, ReadOnlySpan<Vector4> values)
    {
        ref var slot = ref Slotted(property);
        // An array of the same length is overwritten in place; a first value or another length
        // allocates.
        if (slot.Array?.Length != values.Length) slot.Array = new Vector4[values.Length];
        values.CopyTo(slot.Array);
    }

    /// <summary>Sets a value that the shader declares as mat4.</summary>
    public void Set(int property, in Matrix4x4 value) =>
        Set(property, MemoryMarshal.Cast<Matrix4x4, Vector4>(new ReadOnlySpan<Matrix4x4>(in value)));

    public float GetFloat(int property) => GetVector(property).X;
    public Vector4 GetVector(int property) => Find(property) is var i and >= 0 ? slots[i].Value : default;
    public Color GetColor(int property) => (Color)GetVector(property);
    public Texture? GetTexture(int property) => Find(property) is var i and >= 0 ? slots[i].Texture : null;
    public bool Has(int property) => Find(property) >= 0;
    /// <summary>
    /// Clearing the slots releases their textures and arrays, and gives Slotted empty slots to
    /// reuse, since it writes only the property's number.
    /// </summary>
    public void Clear() { Array.Clear(slots, 0, count); count = 0; }

    internal bool TryGet(int property, out ReadOnlySpan<Vector4> value)
    {
        var i = Find(property);
        // An array takes precedence over the single vector, which is returned as a span of length
        // 1 that points into the slot itself, without a copy.
        value = i < 0 ? default
            : slots[i].Array is { } array ? array
            : new ReadOnlySpan<Vector4>(ref slots[i].Value);
        return i >= 0;
    }

    internal bool TryGet(int property, out Texture? value)
    {
        var i = Find(property);
        value = i < 0 ? null : slots[i].Texture;
        return i >= 0;
    }

    internal void CopyFrom(PropertyBlock other)
    {
        slots = other.slots.AsSpan(0, other.count).ToArray();
        count = other.count;
        // Copying the slots copied only references to their arrays. Without clones, setting a
        // matrix in one block would change the other. Textures stay shared.
        for (var i = 0; i < count; i++) slots[i].Array = (Vector4[]?)slots[i].Array?.Clone();
    }

    int Find(int property)
    {
        for (var i = 0; i < count; i++) if (slots[i].Property == property) return i;
        return -1;
    }

    ref Slot Slotted(int property)
    {
        var i = Find(property);
        if (i < 0)
        {
            // Room grows from 0 to 4, then 8. This replaces the array, so a reference returned
            // earlier would point into the old one; use it before asking for another slot.
            if (count == slots.Length) Array.Resize(ref slots, Math.Max(4, count * 2));
            i = count++;
            slots[i].Property = property;
        }
        return ref slots[i];
    }
}
