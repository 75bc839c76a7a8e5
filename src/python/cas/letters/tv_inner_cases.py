"""An equation about a limit, a sum or an integral whose value depends on the unknown: it is read once for each of the cases."""

import json
from contextlib import contextmanager
from dataclasses import dataclass, field

from tv_core import UserError, current

MOST = 16


@dataclass(frozen=True)
class Choice:
    """One case of each operation inside: its record, and its value and condition as texts."""

    made: dict = field(default_factory=dict)

    @property
    def conditions(self):
        """For each operation its alternatives, each of which is a list of relations that must all hold."""
        return [case['when'] for _, case in self.made.values()]

    @property
    def whole(self):
        """The letters that count terms, and are whole numbers."""
        return {case['whole'] for _, case in self.made.values() if 'whole' in case}

    @property
    def said(self):
        """The condition in words and signs: a > 0 y a < 1."""
        return ' y '.join(dict.fromkeys(case['said'] for _, case in self.made.values()))


class _Open(Exception):
    """Reading met an operation of which no case is chosen yet."""

    def __init__(self, asked, record):
        self.asked, self.record = asked, record


def choices(read):
    """Every way to choose cases while `read()` reads the equation; a single empty one where nothing depends on letters."""
    left, found = [Choice()], []
    while left:
        choice = left.pop(0)
        try:
            with chosen(choice):
                read()
            found.append(choice)
        except _Open as at:
            left += [Choice({**choice.made, at.asked: (at.record, case)}) for case in at.record['cases']]
        except UserError:  # in this case something else has no value
            if not choice.made:
                raise
        if len(left) + len(found) > MOST:
            return [Choice()]
    return found


@contextmanager
def remembering():
    """Inside, an operation that is read again is not worked out again."""
    whole, known = current.answer, {}

    def answer(request):
        asked = json.dumps([request, str(current.deriving)], sort_keys=True)
        if asked not in known:
            known[asked] = whole(request)
        return known[asked]

    current.answer = answer
    try:
        yield
    finally:
        current.answer = whole


@contextmanager
def chosen(choice):
    """Inside, the operations of an equation have the values of these cases, and say nothing of the others."""
    whole = current.answer

    def answer(request):
        record = whole(request)
        if 'cases' not in record:
            return record
        asked = json.dumps(request, sort_keys=True)
        if asked not in choice.made:
            raise _Open(asked, record)
        value = choice.made[asked][1]['value']
        told = [warning for warning in record['warnings'] if warning != record['told']]
        return {**record, 'text': value, 'whole': value, 'warnings': told}

    current.answer = answer
    try:
        yield
    finally:
        current.answer = whole
