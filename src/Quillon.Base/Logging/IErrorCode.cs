namespace Quillon.Base.Logging;

/// <summary>A numbered, named kind of error. Each library keeps its codes in static fields.</summary>
public interface IErrorCode
{
    int Code { get; }
    string Name { get; }
}

public sealed record ErrorCode(int Code, string Name) : IErrorCode;
