namespace Quillon.Base.Tests.Storage;

public sealed class PrefsTests
{
    [Fact]
    public void Reading_a_value_as_another_type_returns_the_default()
    {
        MemoryPrefsStorage memory = new();
        memory.SetInt("k", 3);
        Assert.Equal(1.5f, memory.GetFloat("k", 1.5f));
        memory.SetString("k", null);
        Assert.False(memory.HasKey("k"));
    }
}
