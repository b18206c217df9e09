-- What the application knows before its first synchronisation. Nothing here is newer than the web service's rows.

INSERT INTO AntManufacturer (id, name) VALUES
  (1, 'Garmin'),
  (6, 'SRM'),
  (7, 'Quarq'),
  (9, 'Saris'),
  (32, 'Wahoo'),
  (41, 'Shimano'),
  (48, 'Pioneer'),
  (60, 'Rotor'),
  (63, 'Specialized'),
  (69, 'Stages'),
  (73, 'Wattbike'),
  (86, 'Elite'),
  (89, 'Tacx'),
  (123, 'Polar'),
  (263, 'Favero');

-- Power from speed: watts = A + B·v + C·v² + D·v³, with v in miles per hour. Kind, then model, then its resistance.
INSERT INTO Trainer (id, type, parentId, name, coefficentA, coefficentB, coefficentC, coefficentD,
  description, updated, sortOrder) VALUES
  (1, 0, NULL, 'Typical trainer', 0, 0, 0, 0, NULL, 600000000000000000, 0),
  (2, 0, 1, 'Fluid', 0, 5.24482, 0, 0.019168, 'Typical fluid trainer', 600000000000000000, 0),
  (3, 0, 1, 'Wind', 0, 0.7, 0, 0.0205, 'Typical wind trainer', 600000000000000000, 1),
  (4, 0, 1, 'Magnetic', 0, 0, 0, 0, NULL, 600000000000000000, 2),
  (5, 0, 4, 'Low', 0, 6.5, 0, 0, 'Typical magnetic trainer, low resistance', 600000000000000000, 0),
  (6, 0, 4, 'Medium', 0, 9.5, 0, 0, 'Typical magnetic trainer, medium resistance', 600000000000000000, 1),
  (7, 0, 4, 'High', 0, 12.5, 0, 0, 'Typical magnetic trainer, high resistance', 600000000000000000, 2);

-- Sensor type 6 is a trainer.
INSERT INTO DeviceDetail (id, advertisingData, antManufacturerId, antModelId, name,
  sensorType, supportsAnt, supportsBluetooth, updated) VALUES
  (1, 'magnus', 9, 328, 'Saris Magnus', 6, 1, 1, 600000000000000000),
  (2, 'kickr', NULL, NULL, 'Wahoo KICKR', 6, 0, 1, 600000000000000000),
  (3, 'tacx neo', NULL, NULL, 'Tacx NEO', 6, 0, 1, 600000000000000000);
