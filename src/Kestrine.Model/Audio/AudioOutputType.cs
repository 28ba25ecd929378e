/*
 * Tells Bluetooth from wired output, with Unknown as the default value.
 */
namespace Kestrine.Model.Audio;

public enum AudioOutputType : byte { Unknown, Bluetooth, Wired }
