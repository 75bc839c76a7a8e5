"""Runs the tests that no other thread has taken."""

import os
import sys
import unittest


def run_tests(files, next_index):
    """How many passed, and the reports of the others. `next_index` gives the place of the next test that is free."""
    tests = []
    for file in files:
        folder, name = os.path.split(file)
        if folder not in sys.path:
            sys.path.append(folder)
        try:
            tests.extend(flatten(unittest.defaultTestLoader.loadTestsFromName(name.removesuffix('.py'))))
        except Exception as problem:
            tests.append(unloadable(file, problem))

    passed, failures = 0, []
    while (index := next_index()) < len(tests):
        test = tests[index]
        result = unittest.TestResult()
        try:
            unittest.TestSuite([test]).run(result)
        except KeyboardInterrupt:
            result.errors.append((test, 'It took longer than two minutes.'))
        reports = [f'FAILED {subject}\n{report}' for subject, report in result.errors + result.failures]
        reports += [f'FAILED {subject}\nIt was expected to fail.' for subject in result.unexpectedSuccesses]
        if reports:
            failures.append('\n'.join(reports))
        elif not result.skipped:
            passed += 1
    return passed, failures


def unloadable(file, problem):
    def load():
        raise problem

    return unittest.FunctionTestCase(load, description=file)


def flatten(suite):
    for part in suite:
        if isinstance(part, unittest.TestSuite):
            yield from flatten(part)
        else:
            yield part
