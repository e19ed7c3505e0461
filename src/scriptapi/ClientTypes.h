#pragma once

namespace Orvane {

// Makes known by name: the client's components to scenes and templates, the classes of records to the tables, and all
// that scripts see. Called once, before the first scene.
void AddClientTypes();

}
