/*
 * Gives names to the bits of translationFlags, and carries the older boolean field over into them
 * when a translation is read.
 */
namespace Kestrine.Model.Languages;

/// <summary>
/// Bit positions, not masks: BakeInClient is 1 and so has the mask 2.
/// </summary>
public enum TranslationFlags { DoNotTranslate, BakeInClient }

public partial class Translation
{
    public bool doNotTranslate
    {
        get => GetTranslationFlags((int)TranslationFlags.DoNotTranslate);
        set => SetTranslationFlags((int)TranslationFlags.DoNotTranslate, value);
    }

    public bool bakeInClient
    {
        get => GetTranslationFlags((int)TranslationFlags.BakeInClient);
        set => SetTranslationFlags((int)TranslationFlags.BakeInClient, value);
    }

    public override void Read(ProtoInput input)
    {
        base.Read(input);
        // Must follow base.Read, which fills the field. It only sets the flag, so false leaves a
        // flag that was read as it is.
        if (oldDoNotTranslateForBinaryCompatibility)
            doNotTranslate = true;
    }

    public bool GetTranslationFlags(int flag) => (translationFlags & 1u << flag) != 0;

    public void SetTranslationFlags(int flag, bool on) =>
        translationFlags = on ? translationFlags | 1u << flag : translationFlags & ~(1u << flag);
}
