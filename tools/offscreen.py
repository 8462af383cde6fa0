"""Plays unseen and unheard, for others of our tools."""
import os
import re
import subprocess
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
AT_ONCE = int(os.environ.get("AT_ONCE", os.cpu_count()))   # games
CLUMSY = os.environ.get("CLUMSY", "0")   # 1: test players see enemies and warnings late, miss them, and stay however much it hurts
OFFSCREEN = dict(   # what a game needs in its environment
    os.environ, SDL_VIDEODRIVER="offscreen", SDL_AUDIODRIVER="dummy", GLIBC_TUNABLES="glibc.malloc.hugetlb=1", KEEN_CLUMSY=CLUMSY)


def measure(test, pattern, **settings):
    """What a test found that measures something, or dashes. It has its settings from the environment, as KEEN_..."""
    environment = dict(OFFSCREEN, **{f"KEEN_{name}": str(value) for name, value in settings.items()})
    run = subprocess.run(["build/tests/game_tests", f"--gtest_filter={test}"], cwd=ROOT, env=environment, capture_output=True, text=True, errors="replace")
    found = re.search(pattern, run.stdout)
    return found.groups() if found else ("–",) * re.compile(pattern).groups
