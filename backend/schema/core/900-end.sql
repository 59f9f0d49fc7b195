-- The first file waits for this.
insert into schema_files values ('last');

delete from app.repairs where done_at < now();
