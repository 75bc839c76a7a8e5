"""A running program's way to the page. What it has printed always gets there first."""

import json
import sys
from contextlib import suppress

from pyodide.ffi import can_run_sync, run_sync

bridge = None
"""Set by the worker: `emit(kind, json)`, `request(kind, json)`, which promises JSON text, and `tell(text)`."""


def can_wait():
    return can_run_sync()


def flush():
    for stream in (sys.stdout, sys.stderr):
        with suppress(Exception):  # the program may have closed or replaced it
            stream.flush()


def tell(text):
    """Writes a line of the system's own to the console."""
    flush()
    bridge.tell(text)


def emit(kind, **payload):
    flush()
    bridge.emit(kind, json.dumps(payload))


def ask(kind, **payload):
    """The page's answer, or None. The program sleeps meanwhile, which only works where `can_wait`."""
    flush()
    return json.loads(run_sync(bridge.request(kind, json.dumps(payload))))
