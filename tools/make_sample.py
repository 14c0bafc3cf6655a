#!/usr/bin/env python3
"""Writes the sample game: its project document, pictures, music and sounds, below sample/Resources/ or the folder that
is named, and the pictures that the player brings for every game."""

import json
import sys
from pathlib import Path

sys.dont_write_bytecode = True
sys.path.insert(0, str(Path(__file__).parent / "sample"))

from builtin import save_builtin
from project import project

resources = Path(sys.argv[1] if len(sys.argv) > 1 else Path(__file__).parent.parent / "sample/Resources")
document = resources / "data/project.json"
document.parent.mkdir(parents=True, exist_ok=True)
document.write_text(json.dumps(project(resources), separators=(",", ":")).replace("},{", "},\n{") + "\n")
save_builtin(resources)
