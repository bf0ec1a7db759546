"""The server and the database of this checkout, in a folder that goes with them."""
import http.client
import os
import pathlib
import shutil
import signal
import subprocess
import tempfile
import time

ROOT = pathlib.Path(__file__).resolve().parents[2]


class FarSide:
    def __init__(self, servers=1):
        self.folder = tempfile.mkdtemp(prefix='server-load-')
        os.chmod(self.folder, 0o755)  # the database is another user's
        database = self.folder + '/database'
        self.address = f"host='{database}' user=tundrel dbname=postgres"
        self.log = open(self.folder + '/log', 'a')
        self.database = self.run(ROOT / 'tools/database', database)
        while subprocess.run(['pg_isready', '-q', '-h', database]).returncode: time.sleep(0.1)
        self.ports = [8690 + i for i in range(servers)]
        self.servers = [self.run(ROOT / 'build/play/tundrel_server', '--database', self.address, '--balancer',
                                 '--listen', f'127.0.0.1:{port}') for port in self.ports]
        while not all(map(self.answers, self.ports)): time.sleep(0.1)

    def run(self, *words): return subprocess.Popen(words, stdout=self.log, stderr=self.log)

    def ask(self, statements):
        """SQL, and the first value of its answer."""
        done = subprocess.run(['psql', '-d', self.address, '-qtA', '-v', 'ON_ERROR_STOP=1'], input=statements, text=True,
                              check=True, stdout=subprocess.PIPE)
        return done.stdout.strip()

    @staticmethod
    def answers(port):
        try:
            line = http.client.HTTPConnection('127.0.0.1', port, timeout=5)
            line.request('GET', '/health')
            return line.getresponse().status == 200
        except OSError:
            return False

    def work(self):
        """Seconds that server and database have worked."""
        total = 0
        for process in filter(str.isdigit, os.listdir('/proc')):
            try:
                words = open(f'/proc/{process}/cmdline').read()
                if self.folder in words or os.readlink(f'/proc/{process}/cwd').startswith(self.folder):
                    total += sum(map(int, open(f'/proc/{process}/stat').read().rsplit(')', 1)[1].split()[11:15])) / 100
            except OSError: pass
        return total

    def __enter__(self): return self

    def __exit__(self, *_):
        for server in self.servers: server.terminate()
        for server in self.servers: server.wait()
        self.database.send_signal(signal.SIGINT)
        self.database.wait()
        errors = open(self.folder + '/log').read()
        if 'rror' in errors: print(errors[-2000:])
        shutil.rmtree(self.folder, ignore_errors=True)
