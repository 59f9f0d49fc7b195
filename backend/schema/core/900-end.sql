-- The first file waits for this.
insert into schema_files values ('last');
