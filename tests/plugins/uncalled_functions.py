#!/usr/bin/env python3
"""Lists public functions in the game's headers that no part of the program calls, and fails when there are any.

Such functions exist for native plug-ins. They stand in Classes/plugins/, or in a group "only for plug-ins" of their
class. Calls from there don't count, nor do those of tests. Functions are told apart by name alone.
"""
import re
import sys
from pathlib import Path

COMMENT_OR_TEXT = re.compile(r'//[^\n]*|/\*.*?\*/|"(?:\\.|[^"\\\n])*"', re.S)
GROUP = re.compile(r'^    // --- only for plug-ins.*?(?=^    // --- |^\w+:$|^\})', re.M | re.S)
PRIVATE = re.compile(r'^private:$.*?(?=^(?:public|protected):$|^\})', re.M | re.S)
# The name behind a type. In formatted code there is no space between a type and its "*" or "&".
DECLARED = re.compile(r'(?:\b(?!(?:return|else|throw|new|delete|case)\b)\w+|(?<=[\w>])[*&>]+) (?:\w+::)*(\w+)\(')
DECLARATION = re.compile(r'^(?: {4})?\w[^\n]*(?:\n {5,}[^\n]*)*', re.M)


def remove_groups(sources):
    """Also takes out the definitions of the groups' functions."""
    for text in list(sources.values()):
        for group in GROUP.finditer(text):
            owner = re.findall(r'^(?:class|struct) (\w+)', text[:group.start()], re.M)[-1]
            names = '|'.join(DECLARED.findall(COMMENT_OR_TEXT.sub('', group[0])))
            definition = re.compile(rf'^\S[^\n]*\b{owner}::(?:{names})\((?:[^\n]*\}}$|.*?^\}}$)', re.M | re.S)
            for path, other in sources.items():
                if path.suffix == '.cpp' and f'{owner}::' in other:
                    sources[path] = definition.sub('', other)
    return {path: COMMENT_OR_TEXT.sub('', GROUP.sub('', text)) for path, text in sources.items()}


def find_uncalled(sources):
    used = {word for text in sources.values() for word in re.findall(r'\w+', DECLARED.sub('(', text))}
    prefixes = {prefix for text in sources.values() for prefix in re.findall(r'\b(\w+)##', text)}
    used |= {prefix + word for prefix in prefixes for word in used}  # names that macros put together
    for path, text in sources.items():
        for declaration in DECLARATION.findall(PRIVATE.sub('', text)) if path.suffix == '.h' else []:
            name = DECLARED.search(declaration)
            if name and name[1] not in used and not re.search(r'\b(override|final)\b', declaration):
                yield f'{path}: {name[1]}'


root = Path(sys.argv[1])
files = [path for folder in ('Classes', 'proj.win32') for path in sorted((root / folder).rglob('*.*'))]
program = {path: path.read_text() for path in files if path.suffix in ('.h', '.cpp', '.def') and 'plugins' not in path.parts}
uncalled = list(find_uncalled(remove_groups(program)))
print(*uncalled, sep='\n')
sys.exit(bool(uncalled) or not program)
