using Bench;

switch (args)
{
    case ["frame", ..]: FrameBench.Run(); break;
    case ["taps", ..]: TapBench.Run(oneThread: args is [_, "one"]); break;
    case ["start", ..]: StartBench.Run(); break;
    case ["sound", ..]: SoundBench.Run(garbage: args is [_, "gc"]); break;
    default: Console.WriteLine("Name a benchmark: frame, taps [one], start, sound [gc]"); break;
}
